/** Thirty versions of the large game, one every three days, each with one source change. */
import { changed, generated } from '../../content/content.ts'
import type { Content } from '../../content/content.ts'
import type { GameBuilder, SampleBuild } from '../../world/builders.ts'
import { setChangelist } from '../../world/changelists.ts'
import type { World } from '../../world/world.ts'
import { hostPlatform } from '../platforms.ts'

const MB = 1024 * 1024

/** Newest first. */
const history = [
  ['2.0.0', 'Jonas Weller', 'The night ferry runs from the first lantern to the last stop'],
  ['1.9.4', 'Ravi Menon', 'Streaming releases a quay only after its lamps are out'],
  ['1.9.3', 'Freya Dahl', 'Ropes hold when two players pull at them'],
  ['1.9.2', 'Ravi Menon', 'The harbour loads in half the time'],
  ['1.9.1', 'Oskar Lindqvist', 'Passengers no longer board a ship that has left'],
  ['1.9.0', 'Ines Carvalho', 'Storms: waves, thunder and frightened passengers'],
  ['1.8.5-trade-fair', 'Chloe Marchand', 'A demo of fifteen minutes that starts again by itself'],
  ['1.8.4', 'Tomasz Wilk', 'Second certification, with the save dialogs that were asked for'],
  ['1.8.3', 'Tomasz Wilk', 'First certification'],
  ['1.8.2', 'Yuki Tanabe', 'Subtitles for everybody who speaks'],
  ['1.8.1', 'Emeka Obi', 'Servers find a new host when the old one leaves'],
  ['1.8.0', 'Ines Carvalho', 'Two players on one sofa'],
  ['1.7.3', 'Freya Dahl', 'Cranes stop at the end of their rails'],
  ['1.7.2', 'Oskar Lindqvist', 'Cargo keeps its weight when it is stacked'],
  ['1.7.1', 'Jonas Weller', 'Loading bays open for trucks of every length'],
  ['1.7.0', 'Jonas Weller', 'Cargo, cranes and the people who run them'],
  ['1.6.2', 'Yuki Tanabe', 'Gulls'],
  ['1.6.1', 'Ravi Menon', 'New water that costs a third of the old one'],
  ['1.6.0', 'Chloe Marchand', 'The old town, with all its stairs'],
  ['1.5.3-engine-upgrade-lighting-rollback', 'Ravi Menon', 'Back to the lighting of the old engine'],
  ['1.5.2', 'Ravi Menon', 'The new engine, part two'],
  ['1.5.1', 'Ravi Menon', 'The new engine, part one'],
  ['1.5.0', 'Ines Carvalho', 'A timetable that players can write themselves'],
  ['1.4.1', 'Freya Dahl', 'Ships turn on the spot when they are towed'],
  ['1.4.0', 'Emeka Obi', 'Dedicated servers'],
  ['1.3.0', 'Jonas Weller', 'Tugboats'],
  ['1.2.0', 'Chloe Marchand', 'Fog, and the horns that go with it'],
  ['1.1.0', 'Ines Carvalho', 'The lighthouse keeper has something to say'],
  ['1.0.1', 'Jonas Weller', 'The game ends when it is told to'],
  ['1.0.0', 'Jonas Weller', 'A ship, a pier and a lantern'],
] as const

const DAYS_BETWEEN = 3

export interface HarborBuilds {
  /** Builds for the current system, oldest first, one of each version. */
  desktop: SampleBuild[]
  /** Smart builds of the last few versions. */
  smart: SampleBuild[]
  server: SampleBuild[]
  ps5: SampleBuild[]
}

/** Each build differs from the previous one by only a few megabytes, so that updates are small. */
export function fillVersions(world: World, harbor: GameBuilder): HarborBuilds {
  const builds: HarborBuilds = { desktop: [], smart: [], server: [], ps5: [] }
  let files: Record<string, Content> = {
    'Regions/Quay.pak': generated('quay', 24 * MB),
    'Regions/Old town.pak': generated('old town', 16 * MB),
    'Shared/Voices.pak': generated('voices', 8 * MB),
  }
  for (const [at, [name, author, description]] of [...history.entries()].toReversed()) {
    const time = world.time(at * DAYS_BETWEEN + 0.2)
    const times = { created_at: time, updated_at: time }
    const branch_name = name.startsWith('1.8') ? 'release/1.8' : 'main'
    const version = harbor.version(name, { ...times, branch_name })
    const change = setChangelist(world, version.row, author, description)
    Object.assign(change, { time, ...times })
    files = changeOne(files, at)
    const isStable = at > 0 && at % 4 === 0
    const row = {
      ...times,
      release_notes: `${description}.`,
      ...(isStable && { is_stable: 'stable', build_status: 'stable' }),
    }
    const number = 4821 - at * 13
    const make = (platform: string, suffix = '', options = {}) =>
      version.build({ platform, name: `harbor-${number}${suffix}`, files, playable: true, row, ...options })
    builds.desktop.push(make(hostPlatform))
    if (at < 4) builds.smart.push(make(hostPlatform, '-smart', { smart: true }))
    if (at < 25 && at % 2 === 0) builds.server.push(make('linux-server', '-server'))
    if (at < 20 && at % 3 === 0) builds.ps5.push(make('ps5', '-ps5', { playable: false }))
  }
  return builds
}

function changeOne(files: Record<string, Content>, at: number): Record<string, Content> {
  const names = Object.keys(files)
  const name = names[at % names.length]!
  return { ...files, [name]: changed(files[name]!, { at: (at % 7) * MB, bytes: MB }) }
}
