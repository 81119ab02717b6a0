/** The newest version has a build for everybody, in every state in which a build can be. */
import type { Backend } from '../../http/backend.ts'
import { addBuildStatus } from '../../services/build-statuses.ts'
import type { BuildOptions, GameBuilder, SampleBuild } from '../../world/builders.ts'
import { addMetadata } from '../../world/metadata.ts'
import type { BuildStatus } from '../../world/rows.ts'
import { hostPlatform } from '../platforms.ts'

const MB = 1024 * 1024

interface NewBuild extends Pick<BuildOptions, 'platform' | 'smart' | 'empty' | 'content' | 'row'> {
  /** Empty for a build that nobody has named. */
  name: string
  file?: [name: string, bytes: number]
  tags?: string[]
  attachment?: string
  hasSymbols?: boolean
}

const host = hostPlatform

export type NewestBuild = keyof typeof newest

const newest = {
  art: { name: 'art', smart: true, tags: ['QA passed'], attachment: 'art-review-notes.txt' },
  lowSettings: { name: 'low', content: { launchArguments: '-quality=low' }, hasSymbols: true },
  editor: { name: 'editor', tags: ['Needs review'] },
  cinematic: { name: 'cinematic-capture', tags: ['QA passed', 'Milestone'], attachment: 'shot-list.txt' },
  localisation: { name: 'localisation', smart: true },
  windowsServer: { name: 'dedicated', platform: 'windows-server', hasSymbols: true },
  ps5Debug: { name: 'ps5-debug', platform: 'ps5', file: ['Harbor.pkg', 48 * MB], tags: ['First party'] },
  ps5Shipping: {
    name: 'ps5-shipping',
    platform: 'ps5',
    file: ['Harbor.pkg', 40 * MB],
    tags: ['QA passed', 'First party'],
    attachment: 'submission-checklist.txt',
  },
  ps4: { name: 'ps4', platform: 'ps4', file: ['Harbor.pkg', 30 * MB] },
  xbox: { name: 'xsx', platform: 'xsx', file: ['Harbor.xvc', 44 * MB] },
  xboxOne: { name: 'xboxone', platform: 'xboxonegdk', file: ['Harbor.xvc', 32 * MB] },
  switch: { name: 'switch', platform: 'nintendo-switch', file: ['Harbor.nsp', 18 * MB] },
  android: { name: 'phone', platform: 'android::arm64-v8a', file: ['Harbor.apk', 12 * MB] },
  ios: { name: 'ios', platform: 'ios', file: ['Harbor.ipa', 12 * MB] },
  // What can go wrong with an upload, and what nobody should use.
  uploading: { name: 'profiling', content: { state: 'UPLOADING', files: [] } },
  failed: { name: 'profiling-first-try', content: { state: 'UPLOAD_INCOMPLETE', files: [] } },
  empty: { name: 'tablet', platform: 'android::arm64-v8a', empty: true },
  unnamed: { name: '' },
  broken: {
    name: 'do-not-use',
    row: {
      is_stable: 'notStable',
      build_status: 'doNotUse',
      release_notes: 'Deletes saved games. Kept for whoever mends it.',
    },
  },
  retired: { name: 'old-lighting', row: { is_active: false } },
} satisfies Record<string, NewBuild>

const tags = {
  'QA passed': '#15803D',
  'First party': '#2563EB',
  Milestone: '#86137B',
  'Needs review': '#B45309',
}

export function fillNewestBuilds(studio: Backend, harbor: GameBuilder): Record<NewestBuild, SampleBuild> {
  const { world } = studio
  const statuses = Object.entries(tags).map(([name, colour]) =>
    addBuildStatus(world, harbor.id, { name, colour }),
  )
  const builds = Object.entries(newest).map(([key, build], at) => [
    key,
    makeNewest(studio, harbor, build, { statuses, time: world.time(0.1 + at / 100) }),
  ])
  return Object.fromEntries(builds) as Record<NewestBuild, SampleBuild>
}

function makeNewest(
  studio: Backend,
  harbor: GameBuilder,
  { name, platform = host, file, tags: names = [], attachment, hasSymbols = false, ...options }: NewBuild,
  { statuses, time }: { statuses: readonly BuildStatus[]; time: string },
): SampleBuild {
  const build = harbor.version('2.0.0').build({
    ...options,
    platform,
    name: name && `harbor-4821-${name}`,
    files: file ? { [file[0]]: file[1] } : 6,
    fileBytes: 2 * MB,
    row: {
      created_at: time,
      updated_at: time,
      build_statuses: statuses.filter((status) => names.includes(status.name)),
      pdb_size: hasSymbols ? 3 * MB : 0,
      ...options.row,
    },
  })
  if (attachment !== undefined) attach(studio, build, attachment)
  if (hasSymbols)
    studio.storage.put(`symbols/${build.id}/symbols.zip`, `The symbols of ${build.row.build_name}`)
  return build
}

function attach({ world, storage }: Backend, { id, row }: SampleBuild, filename: string): void {
  const path = `metadata/${id}/${filename}`
  storage.put(path, `${filename} belongs to ${row.build_name}.\n`)
  addMetadata(world, { build_id: id, type: 'buildAttachment', filename, path, created_at: row.created_at })
}
