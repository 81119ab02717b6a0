/** The small game of the sample studio, with one of each thing that a game can have. */
import { changed } from '../content/content.ts'
import { addPreset } from '../services/config.ts'
import { setTicket } from '../services/tickets.ts'
import { addBuildChannel } from '../world/build-channels.ts'
import type { ChannelBuilder, FileSource, GameBuilder, SampleBuild } from '../world/builders.ts'
import { announcePlaytest } from '../world/channel-news.ts'
import { setChangelist } from '../world/changelists.ts'
import { addFeedback } from '../world/feedback.ts'
import { addHitch } from '../world/hitches.ts'
import { addPlaySession } from '../world/play-sessions.ts'
import type { Group } from '../world/rows.ts'
import { addIssue } from '../world/tracker.ts'
import type { World } from '../world/world.ts'
import { packageFiles } from './package-files.ts'
import { hostPlatform } from './platforms.ts'

const MB = 1024 * 1024

const stable = { is_stable: 'stable', build_status: 'stable' }

/** A space shooter with nightly builds for every platform, and a playtest on Friday. */
export function fillComet(world: World, playtesters: Group): ChannelBuilder[] {
  const comet = world.game('Comet')
  const builds = fillVersions(world, comet)
  // The builds come in the order of the versions, so the last is 0.9.3 and the first is 0.9.1. The
  // calls below pick builds by these positions.
  const newest = builds.at(-1)!
  // Shares all files with the newest build except Ships.pak, in which 1 MB changes from 8 MB on.
  // The replaced entry must come after the spread, or the old file would win.
  const hotfix = comet.version('0.9.3').build({
    platform: hostPlatform,
    name: 'Comet 0.9.3 hotfix',
    files: {
      ...newest.files,
      'Content/Ships.pak': changed(newest.files['Content/Ships.pak']!, { at: 8 * MB, bytes: MB }),
    },
    row: { release_notes: 'The escort ships no longer fly through the station.' },
  })
  const smart = comet
    .version('0.9.3')
    .build({ platform: hostPlatform, name: 'Comet 0.9.3 smart', files: 12, fileBytes: 2 * MB, smart: true })
  const server = comet.version('0.9.3').build({ platform: 'linux-server', name: 'Comet server 0.9.3' })

  const daily = comet.channel('Nightly', { description: 'Every build that passed the smoke test.' })
  // Runs from 0.9.1 to 0.9.3 and ends with the hotfix, which also belongs to version 0.9.3.
  daily.track('Desktop', ...builds, hotfix)
  daily.track('Desktop (smart)', smart)
  daily.track('Server', server)
  const friday = comet.playtest('Friday playtest', 'upcoming', { description: 'The new escort mission.' })
  friday.track('Desktop', hotfix)
  announcePlaytest(world, friday.row)
  fillOtherChannels(comet, builds, playtesters)
  addBuildChannel(world, comet.id, 'Release candidate', newest.row)

  fillCrashes(world, comet, { newest, hotfix, oldest: builds[0]! })
  // Gives each member one session a day for twelve days, counted back from day 0. The sample
  // studio calls fillComet before fillCrowd, so the crowd gets no sessions here.
  for (let day = 0; day < 12; day++) {
    for (const member of world.members) {
      addPlaySession(world, newest.row, member, { session_started_at: world.time(day) })
    }
  }
  fillFirstPlaytest(world, comet, newest)
  // The index serves as both day and frame rate: the three hitches have 9, 10 and 11 frames per
  // second on days 0, 1 and 2. The belt occurs twice, so one level has more hitches than the
  // other.
  for (const [at, level] of ['Asteroid belt', 'Asteroid belt', 'Orbital station'].entries()) {
    addHitch(world, comet.id, newest.row, { level_name: level, min_fps: 9 + at, occurred_at: world.time(at) })
  }
  const platform_id = newest.row.platform_id
  addPreset(world, comet.id, { name: 'Windowed', value: '-windowed -width=1280', platform_id })
  addPreset(world, comet.id, { name: 'Start in the belt', value: '-map asteroid_belt', platform_id })
  // The caller subscribes team members to the returned channels, so a channel that is left out
  // here gets no followers from it.
  return [daily, friday]
}

/** One version every three days, with the source change that it was built from. */
function fillVersions(world: World, comet: GameBuilder): SampleBuild[] {
  const files = { 'Content/Galaxy.pak': 180 * MB, 'Content/Ships.pak': 60 * MB, 'Content/Music.pak': 24 * MB }
  const changes = [
    ['0.9.1', 'Jonas Weller', 'Ships keep their speed when they leave a tunnel'],
    ['0.9.2', 'Mina Okafor', 'New asteroids, and half as many draw calls for them'],
    ['0.9.3', 'Jonas Weller', 'The escort mission can be played to its end'],
  ] as const
  return changes.map(([version, author, description], at) => {
    // The argument counts days back, so the three versions get 9, 6 and 3, and the oldest comes
    // first.
    const time = world.time(9 - at * 3)
    // The version is created with its dates before nightly asks for it again by the same name to
    // attach the build.
    const { row } = comet.version(version, { created_at: time, updated_at: time })
    setChangelist(world, row, author, description)
    const build = nightly(comet, version, files)
    // For the first two versions this also copies the stable marks. For the last one the condition
    // gives false, which Object.assign ignores, so 0.9.3 stays unmarked.
    Object.assign(build.row, { created_at: time, release_notes: `${description}.` }, at < 2 && stable)
    return build
  })
}

function fillOtherChannels(comet: GameBuilder, builds: SampleBuild[], playtesters: Group): void {
  const packages = {
    PS5: { platform: 'ps5', file: 'Comet.pkg' },
    'Xbox Series': { platform: 'xsx', file: 'Comet.xvc' },
    Switch: { platform: 'nintendo-switch', file: 'Comet.nsp' },
    Android: { platform: 'android::arm64-v8a', file: 'Comet.apk' },
    iOS: { platform: 'ios', file: 'Comet.ipa' },
  }
  const devices = comet.channel('Consoles and phones', { description: 'For the test room.' })
  // Each key names both a track and its build, so PS5 gives a track with the single build "Comet
  // 0.9.3 PS5".
  for (const [name, { platform, file }] of Object.entries(packages)) {
    const options = { platform, name: `Comet 0.9.3 ${name}`, files: packageFiles(file, 48 * MB, '0.9.3') }
    devices.track(name, comet.version('0.9.3').build(options))
  }

  const preview = comet.channel('Publisher preview', { public: false, external_share: true })
  preview.track('Desktop', builds[1]!)
  // The channel is not public, so the playtesters have to be admitted by name. It offers 0.9.2,
  // the middle one of the three versions.
  preview.admit(playtesters)
  comet.channel('Trade fair demo', { archived: true }).track('Desktop', builds[0]!)
}

/** One cause is new, one has a ticket, and one was fixed a version ago. */
function fillCrashes(
  world: World,
  comet: GameBuilder,
  { newest, hotfix, oldest }: Record<'newest' | 'hotfix' | 'oldest', SampleBuild>,
): void {
  comet.crash('Assertion failed: Fleet.Num() > 0', { build: hotfix, times: 3, type: 'Assert' })
  const known = comet.crash('EXCEPTION_ACCESS_VIOLATION reading address 0x00000018', {
    build: newest,
    times: 14,
  })
  // The tracker issue is created first, because the ticket of the crash needs something to refer
  // to. The test of the sample studio relies on this link when it looks for an issue with a key.
  setTicket(known.ticket, addIssue(world, 'Crash while asteroids are drawn'), 'atlassian', 'Game bugs')
  const mended = comet.crash('Out of video memory trying to allocate a texture', { build: oldest, times: 6 })
  // The six crashes happened in 0.9.1 and the fix is recorded for 0.9.3, so the version of the fix
  // is later than the crashes.
  Object.assign(mended.status, {
    is_resolved: true,
    resolved_on_game_version_id: newest.row.game_version_id,
  })
}

/** Last week's playtest, with the team's feedback. */
function fillFirstPlaytest(world: World, comet: GameBuilder, build: SampleBuild): void {
  const playtest = comet.playtest('First flight', 'completed', { description: 'Can a newcomer dock?' })
  playtest.track('Desktop', build)
  // Makes one session for each member, in the order of the members. The feedback below takes the
  // first three, so the world needs at least three members at this point.
  const sessions = world.members.map((member) =>
    addPlaySession(world, build.row, member, { playtest_id: playtest.id, session_started_at: world.time(1) }),
  )
  const said = [
    { title: 'The ship turns the wrong way', description: 'Only while docking.' },
    { title: 'No sound in the hangar', description: 'It comes back after a restart.' },
    { title: 'Let me skip the tutorial', type: 'suggestion' },
  ]
  for (const [at, feedback] of said.entries()) {
    addFeedback(world, sessions[at]!, { ...feedback, created_at: world.time(1) })
  }
  // The id ties the four crashes to the playtest, whose track holds the same build.
  comet.crash('Division by zero in Docking::Approach', { build, times: 4, playtestId: playtest.id })
}

/**
 * Names the build after game and version, such as "Comet 0.9.1", and places it on the host's
 * platform.
 */
const nightly = (game: GameBuilder, version: string, files: Record<string, FileSource>) =>
  game
    .version(version)
    .build({ platform: hostPlatform, name: `${game.row.name} ${version}`, files, playable: true })
