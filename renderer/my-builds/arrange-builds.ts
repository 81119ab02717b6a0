/** Filters and sorts the installed builds. */
import { Enum } from '../../shared/core/enum.ts'
import type { NameOf } from '../../shared/core/enum.ts'
import { isBusy } from '../installation-orchestration/installation-orchestration.ts'
import type { PlatformIds } from '../widgets/screen/screen.ts'
import type { MyBuild } from './my-build.ts'

export const sortFilterEnum = Enum(
  'buildName',
  'latest',
  'largestSize',
  'smallestSize',
  'inQueue',
  'downloading',
  'readyToPlay',
)
export type SortFilter = NameOf<typeof sortFilterEnum>

export interface MyBuildsFilters {
  /** Null for all platforms of the studio. */
  platforms: PlatformIds | null
  sort: SortFilter
  search: string
}

export const noFilters: MyBuildsFilters = { platforms: null, sort: sortFilterEnum.latest, search: '' }

const isShown = ({ build }: MyBuild, { platforms, search }: MyBuildsFilters): boolean =>
  (platforms === null || platforms.has(build.platform_id)) &&
  build.build_name.toLowerCase().includes(search.toLowerCase())

const dateOf = ({ control }: MyBuild) => control.binding.criteria.installationDate
const sizeOf = ({ sizeBytes = 0 }: MyBuild) => sizeBytes
const first = (isFirst: (build: MyBuild) => boolean) => (a: MyBuild, b: MyBuild) =>
  Number(isFirst(b)) - Number(isFirst(a))

/** Builds that compare as equal keep their order. */
const orders: Record<SortFilter, (a: MyBuild, b: MyBuild) => number> = {
  buildName: (a, b) => a.build.build_name.localeCompare(b.build.build_name),
  latest: (a, b) => dateOf(b) - dateOf(a),
  largestSize: (a, b) => sizeOf(b) - sizeOf(a),
  smallestSize: (a, b) => sizeOf(a) - sizeOf(b),
  inQueue: first(({ installed }) => installed.smartState.onqueue),
  downloading: first(({ installed }) => isBusy(installed.state)),
  readyToPlay: first(({ actions }) => actions.includes('execute')),
}

export const arrangeBuilds = (builds: readonly MyBuild[], filters: MyBuildsFilters): MyBuild[] =>
  builds.filter((build) => isShown(build, filters)).sort(orders[filters.sort])
