/** Options for selectors: the statuses that testers give to builds, and the builds themselves. */
import type { Build } from '../../../shared/api/builds/records.ts'
import { describePlatform } from '../../foundation/platforms/platforms.ts'
import { t } from '../../texts/texts.ts'

export const SelectOptionBuildStatus = [
  { value: 'tbd', label: t('BuildStatus.notSet') },
  { value: 'unverified', label: t('BuildStatus.unverified') },
  { value: 'doNotUse', label: t('BuildStatus.doNotUse') },
  { value: 'notStable', label: t('BuildStatus.notStable') },
  { value: 'stableWithNote', label: t('BuildStatus.stableWithNote') },
  { value: 'stable', label: t('BuildStatus.stable') },
] as const

type NamedBuild = Pick<Build, 'id' | 'build_name' | 'platform_name' | 'platform_architecture'>

/** A build without a name is shown with the first part of its id. */
export const makeOptionsFromBuildList = (builds: readonly NamedBuild[]) =>
  builds.map(({ id, build_name, platform_name: name, platform_architecture: architecture }) => ({
    value: id,
    label: `${describePlatform({ name, architecture })} - ${build_name || id.split('-')[0]}`,
  }))
