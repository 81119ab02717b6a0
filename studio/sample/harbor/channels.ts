/** The channels of the large game: every kind, and enough for a second page. One has a track for every kind of card. */
import { generated } from '../../content/content.ts'
import type { Random } from '../../../test/random.ts'
import { tenantOf } from '../../services/tenant-manager.ts'
import type { ChannelBuilder, GameBuilder, SampleBuild } from '../../world/builders.ts'
import type { ChannelRow, Member } from '../../world/rows.ts'
import type { World } from '../../world/world.ts'
import { hostPlatform } from '../platforms.ts'
import type { NewestBuild } from './newest-builds.ts'
import type { HarborBuilds } from './versions.ts'

const GB = 1024 ** 3

/**
 * The order of everybody matters. The channels take their followers from the third member on, so
 * Ada and Luis stay out of that crowd only if they are the first two.
 */
export interface HarborTeam {
  ada: Member
  luis: Member
  /** All players, including Ada and Luis. */
  everybody: Member[]
}

/**
 * Holds a build for each key, so a channel's list of keys can be looked up without a check.
 */
type Newest = Record<NewestBuild, SampleBuild>

interface OtherChannel {
  name: string
  description: string
  /** The channel has a track for each of these builds. */
  builds: NewestBuild[]
  /**
   * Counts the followers without Ada, who is added separately for the first five channels: 23
   * gives 24 there. A team that is too small gives fewer, without an error.
   */
  followers: number
  options?: Partial<ChannelRow>
  /** The names of the groups that can see the channel although it is private. */
  groups?: string[]
}

const hidden = { public: false }
const shared = { public: false, external_share: true }

/** Ada follows the first five. */
const others: OtherChannel[] = [
  {
    name: 'Art review',
    description:
      'Lighting and material passes for the art directors. Builds land after the Tuesday review; leave notes in the art thread.',
    builds: ['art', 'cinematic'],
    followers: 23,
    options: hidden,
    groups: ['Art department', 'Console partners'],
  },
  {
    name: 'Console certification',
    description: 'Submission candidates and their fixes. Nothing else goes in here.',
    builds: ['ps5Shipping', 'ps4', 'xbox', 'xboxOne', 'switch'],
    followers: 9,
    options: hidden,
    groups: ['Console partners'],
  },
  {
    name: 'Trade fair demo',
    description:
      'What visitors of the fair play: the pier, the storm and the first ferry, in fifteen minutes.',
    builds: ['lowSettings'],
    followers: 17,
    options: shared,
  },
  {
    name: 'Release candidates',
    description: 'One of these will be the one.',
    builds: ['ps5Shipping', 'windowsServer'],
    followers: 31,
    options: hidden,
  },
  {
    name: 'Translation partners',
    description: 'Every text in every language. Report a line with its number.',
    builds: ['localisation'],
    followers: 12,
    options: shared,
    groups: ['Translators'],
  },
  {
    name: 'Crash hunting',
    description:
      'Debug builds of every platform with full symbols. Slow, but each crash that you find here is one that nobody else will.',
    builds: ['lowSettings', 'ps5Debug', 'switch', 'android', 'ios', 'windowsServer', 'xbox'],
    followers: 28,
  },
  {
    name: 'Engine upgrade',
    description: 'The game on the new engine. Expect missing gulls.',
    builds: ['editor'],
    followers: 8,
  },
  { name: 'Phones', description: 'The pocket edition.', builds: ['android', 'ios'], followers: 14 },
  { name: 'Editor', description: 'For everybody who builds piers.', builds: ['editor'], followers: 19 },
  {
    name: 'Music and voices',
    description: 'New recordings, a day before anybody else hears them.',
    builds: ['cinematic'],
    followers: 6,
  },
  {
    name: 'Low-end machines',
    description: 'Does it run on what our players have?',
    builds: ['lowSettings'],
    followers: 11,
  },
  { name: 'Servers', description: 'What the server room runs.', builds: ['windowsServer'], followers: 5 },
  {
    name: 'Press',
    description: 'For the previews in spring.',
    builds: ['cinematic'],
    followers: 4,
    options: shared,
  },
  { name: 'Experiments', description: '', builds: [], followers: 2 },
  { name: 'Photo mode', description: 'Pictures for the calendar.', builds: ['art'], followers: 10 },
  {
    name: 'Accessibility',
    description: 'Readable, audible, playable with one hand.',
    builds: ['localisation'],
    followers: 7,
  },
  ...[
    'Winter update',
    'First prototype',
    'Old engine',
    'Publisher preview 2026',
    'Summer interns',
    'Two-day jam',
  ].map((name) => ({
    name,
    description: 'Finished; kept for reference.',
    builds: ['retired' as const],
    followers: 3,
    options: { archived: true },
  })),
]

/**
 * Nightly comes first, because the statistics need its id and its game. The remaining channels are
 * made from the table, where the position of an entry decides its owner, its dates and whether Ada
 * follows it. Inserting an entry therefore changes these for all that come after it.
 */
export function fillChannels(
  world: World,
  random: Random,
  harbor: GameBuilder,
  { builds, newest, team }: { builds: HarborBuilds; newest: Newest; team: HarborTeam },
): void {
  const nightly = fillNightly(harbor, builds, newest)
  nightly.subscribe(...team.everybody)
  // The last four desktop builds are also among the last twelve on Nightly's Desktop track, so the
  // statistics name only builds that this channel offers.
  fillStatistics(world, random, nightly, { builds: builds.desktop.slice(-4), members: team.everybody })
  fillMilestones(harbor).subscribe(team.ada, team.luis)
  for (const [at, { name, description, groups = [], ...other }] of others.entries()) {
    // Steps through the team five at a time, and the remainder keeps the index in range: with 30
    // members, entry 7 gets member 35 % 30 = 5. An empty team has no owner and would fail.
    const owner = team.everybody[(at * 5) % team.everybody.length]!
    // Both values count days back. Entry 3 was created 38 days ago and updated 1.5 days ago, and
    // the creation stays the earlier of the two for each entry.
    const age = { created_at: world.time(20 + at * 6), updated_at: world.time(at / 2) }
    // The options are spread last, so they win over the general values, as with the private and
    // archived channels.
    const channel = harbor.channel(name, { description, created_by: owner.userId, ...age, ...other.options })
    // An entry without builds, such as Experiments, gets a channel without tracks.
    for (const key of other.builds) channel.track(trackName(newest[key]), newest[key])
    // Groups are matched by their exact name. A name that no group has is passed over silently, so
    // the groups must exist before the channels are filled.
    channel.admit(...world.groups.filter((group) => groups.includes(group.name)))
    const crowd = team.everybody.slice(2).slice(0, other.followers)
    // Depends on the order of the table: the first five entries run from Art review to Translation
    // partners.
    channel.subscribe(...(at < 5 ? [team.ada, ...crowd] : crowd))
    // A private channel admits its owner, Ada and its followers one by one. The owner can be Ada
    // or one of the crowd, and the set keeps such a member from being admitted twice.
    if (!channel.row.public) channel.admit(...new Set([owner, team.ada, ...crowd]))
  }
}

/**
 * Drops the first two parts of the build name and joins the rest: harbor-4821-complete becomes
 * "Complete". When nothing is left, as with harbor-4821, the track is called "Main".
 */
const trackName = ({ row }: SampleBuild) =>
  (row.build_name.split('-').slice(2).join(' ') || 'main').replace(/^./, (letter) => letter.toUpperCase())

/** The channel that all players follow. Its tracks show every kind of card. */
function fillNightly(harbor: GameBuilder, builds: HarborBuilds, newest: Newest): ChannelBuilder {
  const nightly = harbor.channel('Nightly', {
    description: 'Every build that passed the smoke test, at six in the morning.',
    is_default: true,
  })
  nightly.track('Desktop', ...builds.desktop.slice(-12)).row.is_default = true
  nightly.track('Development', ...builds.smart).row.launch_argument = '-log -windowed'
  nightly.track('Art sandbox', newest.art)
  nightly.track('Cinematic capture', newest.cinematic)
  nightly.track('Debug', ...builds.ps5, newest.ps5Debug)
  // Takes five builds and leaves out the last one: of ten, those at index 4 to 8.
  const server = nightly.track('Dedicated server', ...builds.server.slice(-6, -1))
  server.row.pre_script = 'echo "The server is about to start"'
  server.row.post_script = 'echo "The server has ended"'
  nightly.track('Editor', newest.editor)
  nightly.track('Localisation', newest.localisation)
  nightly.track('Low settings', newest.lowSettings)
  nightly.track('Profiling', newest.uploading)
  // Has no builds on purpose of variety, so code that reads the first build of a track must allow
  // for none in this game.
  nightly.track('Tutorial')
  return nightly
}

/** The first complete build, as large as those of real games. */
function fillMilestones(harbor: GameBuilder): ChannelBuilder {
  // The regions share four contents, so that the first request for the build's checksums does not have to hash 40 GB.
  const landscapes = ['coast', 'city', 'forest', 'open sea'].map((name) => generated(name, GB))
  // Makes 40 files of 1 GB each, and every fourth has the same content: Region1, Region5 and
  // Region9 are all the coast.
  const regions = Array.from({ length: 40 }, (_, at) => [`Regions/Region${at + 1}.pak`, landscapes[at % 4]!])
  const full = harbor.version('2.0.0').build({
    platform: hostPlatform,
    name: 'harbor-4821-complete',
    files: Object.fromEntries(regions),
    playable: true,
  })
  const channel = harbor.channel('Milestones', { description: 'What the publisher sees.' })
  channel.track('Full game', full)
  return channel
}

/** Download and play times of the channel's followers. */
function fillStatistics(
  world: World,
  random: Random,
  { id, row }: ChannelBuilder,
  { builds, members }: { builds: SampleBuild[]; members: Member[] },
): void {
  // The rows are appended to the tenant's own list of metrics, so they join whatever it already
  // holds.
  const { metrics } = tenantOf(world)
  for (const { userId } of members) {
    // The number of rounds is drawn once, when the loop starts, and counted down from there.
    for (let times = random.between(1, 6); times > 0; times--) {
      // Both rows of a round share this one object, so a download time and a play time always
      // belong to the same build and member. A change made through one row would show in the
      // other.
      const attributes = {
        game_id: row.game_id,
        build_id: random.pick(builds).id,
        channel_id: id,
        user_id: userId,
      }
      // The parts are written without leading zeros, as in 0h7m5s.
      const download = `0h${random.between(0, 24)}m${random.between(0, 59)}s`
      const play = `${random.between(0, 2)}h${random.between(0, 59)}m${random.between(0, 59)}s`
      metrics.push(
        { metric_name: 'user_build_download_time', value: download, attributes },
        { metric_name: 'user_play_time', value: play, attributes },
      )
    }
  }
}
