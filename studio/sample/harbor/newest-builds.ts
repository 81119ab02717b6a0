/** The newest builds. Together they cover every state that a build can have. */
import type { Backend } from '../../http/backend.ts'
import { addBuildStatus } from '../../services/build-statuses.ts'
import type { BuildOptions, GameBuilder, SampleBuild } from '../../world/builders.ts'
import { addMetadata } from '../../world/metadata.ts'
import type { BuildStatus } from '../../world/rows.ts'
import { packageFiles } from '../package-files.ts'
import { hostPlatform } from '../platforms.ts'
import { addSymbols } from './symbols.ts'

/**
 * Describes the newest builds as a table and turns each entry into a real build of the harbor
 * game. The order of the table matters, since the position of an entry sets the age of its build.
 * fillNewestBuilds first creates the build statuses, then passes each entry with its time to
 * makeNewest, which fills in defaults and adds an attachment or debug symbols where the entry asks
 * for them. The result has the same keys as the table, so callers can pick a build such as the
 * editor by key.
 */
const MB = 1024 * 1024

interface NewBuild extends Pick<BuildOptions, 'platform' | 'smart' | 'empty' | 'content' | 'row'> {
  /** Empty for a build without a name. */
  name: string
  /**
   * Passed to packageFiles together with the version's name. Without it the build gets 7 files
   * instead.
   */
  file?: [name: string, bytes: number]
  /**
   * The size that fileBytes is derived from, 12 if left out.
   */
  megabytes?: number
  /** How many versions old the build is. Some tracks are still waiting for a newer one. */
  behind?: 0 | 1 | 2
  /**
   * Names from the tags table below. A name that is not in that table is dropped silently, because
   * the statuses are filtered by name.
   */
  tags?: string[]
  attachment?: string
  hasSymbols?: boolean
}

/**
 * Indexed by the number of versions a build is behind, so the newest has to stay first and the
 * list needs an entry for 0, 1 and 2.
 */
const versions = [
  { name: '2.0.0', number: 4821 },
  { name: '1.9.4', number: 4808 },
  { name: '1.9.3', number: 4795 },
] as const

const host = hostPlatform

/**
 * The keys stay exact because the table is checked with satisfies, which does not widen it to a
 * plain record.
 */
export type NewestBuild = keyof typeof newest

/**
 * An entry without a platform is built for the host's platform. Inserting an entry makes all later
 * ones slightly older.
 */
const newest = {
  art: { name: 'art', smart: true, megabytes: 36, tags: ['QA passed'], attachment: 'art-review-notes.txt' },
  lowSettings: {
    name: 'low',
    content: { launchArguments: '-quality=low' },
    row: {
      build_status: 'stableWithNote',
      release_notes: [
        'Half the texture size, for the oldest machines in the test room.',
        'New lighthouse pass for the harbor at night.',
        'Known: the ferry horn plays twice after loading a save.',
      ].join('\n'),
    },
    hasSymbols: true,
  },
  editor: { name: 'editor', megabytes: 90, behind: 2, tags: ['Needs review'] },
  cinematic: {
    name: 'cinematic-capture',
    megabytes: 64,
    behind: 1,
    tags: ['QA passed', 'Milestone'],
    attachment: 'shot-list.txt',
  },
  localisation: { name: 'localisation', smart: true, megabytes: 24, behind: 1 },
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
  // Uploads that are incomplete, and builds that nobody should use.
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
  // Created once for each call and shared by the builds, so two builds with the same tag point to
  // the same status.
  const statuses = Object.entries(tags).map(([name, colour]) =>
    addBuildStatus(world, harbor.id, { name, colour }),
  )
  // Each version back adds three days and each position a hundredth of a day, about 14 minutes, so
  // no two builds share a time. The first entry is 0.1 days old; the editor build, at position 2
  // and two versions behind, is 6.12 days old.
  const builds = Object.entries<NewBuild>(newest).map(([key, build], at) => [
    key,
    makeNewest(studio, harbor, build, {
      statuses,
      time: world.time((build.behind ?? 0) * 3 + 0.1 + at / 100),
    }),
  ])
  return Object.fromEntries(builds) as Record<NewestBuild, SampleBuild>
}

/**
 * Takes out the fields that need work here; the rest, such as smart, empty, content and row, goes
 * on to the builder in options.
 */
function makeNewest(
  studio: Backend,
  harbor: GameBuilder,
  {
    name,
    platform = host,
    file,
    megabytes = 12,
    behind = 0,
    tags: names = [],
    attachment,
    hasSymbols = false,
    ...options
  }: NewBuild,
  { statuses, time }: { statuses: readonly BuildStatus[]; time: string },
): SampleBuild {
  const version = versions[behind]
  // An empty name stays empty, while 'low' on the newest version becomes harbor-4821-low. With the
  // default 12 megabytes, fileBytes is 2 MB; with 90 it is 15 MB. The row is merged a second time
  // below, since the row given here replaces the one from options; the entry's own fields come
  // last and win over the defaults.
  const build = harbor.version(version.name).build({
    ...options,
    platform,
    name: name && `harbor-${version.number}-${name}`,
    files: file ? packageFiles(...file, version.name) : 7,
    fileBytes: Math.round((megabytes / 6) * MB),
    row: {
      created_at: time,
      updated_at: time,
      build_statuses: statuses.filter((status) => names.includes(status.name)),
      ...options.row,
    },
  })
  // Follows the build, because the path needs its id and the text its name.
  if (attachment !== undefined) attach(studio, build, attachment)
  if (hasSymbols) addSymbols(studio, build)
  return build
}

function attach({ world, storage }: Backend, { id, row }: SampleBuild, filename: string): void {
  // The id in the path keeps attachments of the same name apart. The metadata row has to carry the
  // same path as the stored file.
  const path = `metadata/${id}/${filename}`
  storage.put(path, `${filename} belongs to ${row.build_name}.\n`)
  addMetadata(world, { build_id: id, type: 'buildAttachment', filename, path, created_at: row.created_at })
}
