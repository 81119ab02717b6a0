/** The large game of the sample studio: a harbour simulation in its third year, with a second page of everything. */
import { makeRandom } from '../../../test/random.ts'
import type { Backend } from '../../http/backend.ts'
import { addPreset } from '../../services/config.ts'
import { addBuildChannel, addBuildChannelGroup } from '../../world/build-channels.ts'
import type { SampleBuild } from '../../world/builders.ts'
import type { Member } from '../../world/rows.ts'
import type { World } from '../../world/world.ts'
import { fillChannels } from './channels.ts'
import { fillCrashes } from './crashes.ts'
import { fillNewestBuilds } from './newest-builds.ts'
import { fillOddCrashes, nameAnOutsidePlayer } from './odd-crashes.ts'
import { fillPlaytests } from './playtests.ts'
import { fillSessions } from './sessions.ts'
import { addSymbols } from './symbols.ts'
import { fillVersions } from './versions.ts'

/**
 * Builds the whole sample game in one pass and returns its builder. Versions and newest builds
 * come first, because channels, sessions, crashes and playtests all refer to them. One generator
 * with a fixed seed is handed from step to step, so an additional draw in one step changes what
 * later steps get. Some steps also need the results of earlier ones: the outside player needs a
 * crash with a real session, and the playtest schedules look up a channel by name.
 */
export function fillHarbor(
  studio: Backend,
  { ada, luis, crowd }: { ada: Member; luis: Member; crowd: Member[] },
) {
  const { world } = studio
  const random = makeRandom(4821)
  const harbor = world.game('Harbor Lights')
  const builds = fillVersions(world, harbor)
  const newest = fillNewestBuilds(studio, harbor)
  // The last six desktop builds. Sessions and studio crashes draw from them, and the last one
  // serves as the newest.
  const recent = builds.desktop.slice(-6)
  // The oldest recent build has no debug symbols, as if the upload had been forgotten.
  for (const build of [...recent.slice(1), ...builds.server, ...builds.ps5]) addSymbols(studio, build)
  // Made here by hand because it is the only build offered to the crashes of Unity origin.
  const pocket = harbor.version('1.9.4').build({
    platform: 'android::arm64-v8a',
    name: 'harbor-pocket-311',
    files: { 'Pocket.apk': 6 * 1024 * 1024 },
    row: { engine_name: 'unity', engine_version: '6000.0' },
  })

  fillChannels(world, random, harbor, {
    builds,
    newest,
    team: { ada, luis, everybody: [ada, luis, ...crowd] },
  })
  // This also stores the clip that the hitches of later crash sessions point to.
  fillSessions(studio, random, recent, crowd)
  // Live crashes get three older desktop builds, the twelfth to the tenth from the end, so they
  // never share a build with the six recent ones.
  fillCrashes(studio, random, harbor, {
    members: crowd,
    builds: {
      studio: recent,
      live: builds.desktop.slice(-12, -9),
      editor: [newest.editor],
      server: builds.server.slice(-3),
      ps5: builds.ps5.slice(-3),
      unity: [pocket],
    },
  })
  fillOddCrashes(studio, harbor, { builds: builds.desktop, members: crowd })
  // Has to follow fillCrashes: it looks up the session of an event, and the odd crashes have no
  // event with a real session.
  nameAnOutsidePlayer(studio, harbor)
  fillPlaytests(studio, random, harbor, {
    builds: [recent.at(-1)!, newest.lowSettings],
    players: crowd,
    ada,
  })
  // The presets take the platform of this build, and the release candidate channel takes the build
  // itself.
  fillSettings(world, harbor.id, recent.at(-1)!)
  return harbor
}

function fillSettings(world: World, gameId: string, build: SampleBuild): void {
  const { platform_id } = build.row
  const presets = {
    Windowed: '-windowed -width=1280 -height=720',
    'Old town, at night': '-map old_town -time 23:30',
    'All logs': '-log=all -log-file=harbor.log',
    Storm: '-weather=storm -skip-intro',
  }
  for (const [name, value] of Object.entries(presets)) addPreset(world, gameId, { name, value, platform_id })
  const candidate = addBuildChannel(world, gameId, 'Release candidate', build.row)
  addBuildChannelGroup(world, gameId, 'Publisher', [candidate])
}
