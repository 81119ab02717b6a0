/** The studio that `npm start` opens: a small team, two games in the making and one that has just begun. */
import { changed, generated } from './content/content.ts'
import { addPreset } from './services/config.ts'
import { addDevice, addDeviceGroup } from './services/devices.ts'
import { publishEvent } from './services/event-socket.ts'
import { inviteToNamespace } from './services/invitations.ts'
import { linkAccount } from './services/linked-accounts.ts'
import type { Studio } from './studio.ts'
import type { FileSource, SampleBuild } from './world/build.ts'
import { addFeedback } from './world/feedback.ts'
import type { GameBuilder } from './world/game.ts'
import { addHitch } from './world/hitches.ts'
import { addPlaySession } from './world/play-sessions.ts'
import type { Member } from './world/rows.ts'
import type { World } from './world/world.ts'

const MB = 1024 * 1024
const GB = 1024 * MB

export function fillSampleStudio({ world }: Pick<Studio, 'world'>): void {
  const ada = world.member('Ada Brandt', 'admin')
  const jonas = world.member('Jonas Weller', 'developer')
  const mina = world.member('Mina Okafor', 'qa')
  const luis = world.member('Luis Ferreira', 'user')
  world.member('Petra Novak', 'guest')
  world.group('Quality assurance', [mina, jonas])
  world.group('Playtesters', [luis, mina])

  const comet = fillComet(world)
  for (const channel of comet) channel.subscribe(ada, jonas, mina)
  fillHarbor(world).subscribe(ada, luis)
  world.game('Paper Kingdom')
  linkAccount(world, ada, 'atlassian')
  fillNeighbour(world, ada)
  fillTestRoom(world)
}

/** Another studio, which would like Ada to have a look at its game. */
function fillNeighbour(world: World, ada: Member): void {
  const organization = world.organization('Saltmarsh Studio', 'saltmarsh')
  const owner = world.member('Tove Lind', 'admin', { namespace: organization.namespace })
  world.game('Lighthouse', { organization }).build({ name: 'First walk', playable: true })
  inviteToNamespace(world, ada, organization.namespace, owner)
}

/** The consoles that everybody deploys to. */
function fillTestRoom(world: World): void {
  const devices = [
    addDevice(world, 'Test room, left', { platform: 'ps5', address: '192.0.2.40' }),
    addDevice(world, 'Test room, right', { platform: 'xsx', address: '192.0.2.41' }),
  ]
  addDeviceGroup(world, 'Test room', devices)
}

/** A space shooter with nightly builds for every desktop, and a playtest on Friday. */
function fillComet(world: World) {
  const comet = world.game('Comet')
  const files = { 'Content/Galaxy.pak': 180 * MB, 'Content/Ships.pak': 60 * MB, 'Content/Music.pak': 24 * MB }
  const builds = ['0.9.1', '0.9.2', '0.9.3'].map((version, at) => {
    comet.version(version, { created_at: world.time(9 - at * 3), updated_at: world.time(9 - at * 3) })
    return nightly(comet, version, files)
  })
  const newest = builds.at(-1)!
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
  daily.track('Desktop', ...builds, hotfix)
  daily.track('Desktop (smart)', smart)
  daily.track('Server', server)
  const friday = comet.playtest('Friday playtest', 'upcoming', { description: 'The new escort mission.' })
  friday.track('Desktop', hotfix)

  comet.crash('EXCEPTION_ACCESS_VIOLATION reading address 0x00000018', { build: newest, times: 14 })
  comet.crash('Assertion failed: Fleet.Num() > 0', { build: hotfix, times: 3, type: 'Assert' })
  for (let day = 0; day < 12; day++) {
    for (const member of world.members) {
      addPlaySession(world, newest.row, member, { session_started_at: world.time(day) })
    }
  }
  fillFirstPlaytest(world, comet, newest)
  for (const [at, level] of ['Asteroid belt', 'Asteroid belt', 'Orbital station'].entries()) {
    addHitch(world, comet.id, newest.row, { level_name: level, min_fps: 9 + at, occurred_at: world.time(at) })
  }
  const platform_id = newest.row.platform_id
  addPreset(world, comet.id, { name: 'Windowed', value: '-windowed -width=1280', platform_id })
  addPreset(world, comet.id, { name: 'Start in the belt', value: '-map asteroid_belt', platform_id })
  publishEvent(world, 'playtest-will-started', {
    gameId: comet.id,
    payload: {
      channel_id: friday.id,
      name: friday.row.name,
      public: true,
      start_time: friday.row.playtest?.upcoming_time,
      end_time: null,
    },
  })
  return [daily, friday]
}

/** Last week's playtest, with what the team said about it. */
function fillFirstPlaytest(world: World, comet: GameBuilder, build: SampleBuild): void {
  const playtest = comet.playtest('First flight', 'completed', { description: 'Can a newcomer dock?' })
  playtest.track('Desktop', build)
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
}

/** A harbour simulation whose first full build is as large as such games are. */
function fillHarbor(world: World) {
  const harbor = world.game('Harbor Lights')
  // The regions are laid out from a few landscapes, so that the first look at the build need not hash 80 GB.
  const landscapes = ['coast', 'city', 'forest', 'open sea'].map((name) => generated(name, 2 * GB))
  const regions = Array.from({ length: 40 }, (_, at) => [`Regions/Region${at + 1}.pak`, landscapes[at % 4]!])
  const full = nightly(harbor, '2.0.0', Object.fromEntries(regions))
  const demo = nightly(harbor, '2.0.0-demo', { 'Regions/Tutorial.pak': 320 * MB })
  const channel = harbor.channel('Milestones', { description: 'What the publisher sees.' })
  channel.track('Full game', full)
  channel.track('Demo', demo)
  return channel
}

const nightly = (game: GameBuilder, version: string, files: Record<string, FileSource>) =>
  game
    .version(version)
    .build({ platform: hostPlatform, name: `${game.row.name} ${version}`, files, playable: true })

const hostPlatform = { win32: 'windows', darwin: 'macos' }[process.platform as string] ?? 'linux'
