/*
 * Checks whether `playUpdated` starts the game, with which arguments, and what it warns about. A
 * row names only what differs from a matching Windows build with auto play turned on. The fake
 * tools write to a single list, so the expected list also fixes the order of starts and warnings.
 */
import { expect, test } from 'vitest'

import type { PlatformArch } from '../../../shared/api/builds/build-target.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { TrackAutomation } from './track-wishes.ts'
import { playUpdated } from './auto-play.ts'

/**
 * Hosts use Node's names and targets those of the builds, so `win32` has to match `windows`.
 */
const windows = { platform: 'win32', arch: 'x64' }
const mac = { platform: 'darwin', arch: 'arm64' }
const forWindows = { platform: 'windows', arch: 'x64' } as const
const forMac = { platform: 'macos', arch: 'arm64' } as const

/**
 * Without `wish`, the track has settings with auto play on. With `null`, it has no settings at
 * all.
 */
interface Case {
  host?: typeof windows
  target?: PlatformArch
  wish?: Partial<TrackAutomation> | null
  ofTrack?: string
  ofBuild?: string
  isBroken?: boolean
}

// An empty argument from the member counts as a choice: `??` keeps it, so `-b` is not used. The
// warning comes first, then `plays ` with nothing after the space.
test.each<[what: string, Case, told: string[]]>([
  ['the build’s own arguments', { ofBuild: '-b' }, ['plays -b']],
  ['the track’s arguments instead of the build’s', { ofBuild: '-b', ofTrack: '-t' }, ['plays -t']],
  ['the member’s arguments instead of both', { ofTrack: '-t', wish: { launchArgument: '-m' } }, ['plays -m']],
  [
    'no arguments, as chosen by the member',
    { ofBuild: '-b', wish: { launchArgument: '' } },
    ['Cannot get default launch arguments, playing without it', 'plays '],
  ],
  [
    'the build’s own arguments on a Mac',
    { host: mac, target: forMac, ofBuild: '-b', ofTrack: '-t' },
    ['plays -b'],
  ],
  ['no arguments at all', {}, ['Cannot get default launch arguments, playing without it', 'plays ']],
  ['a game that does not start', { ofBuild: '-b', isBroken: true }, ['plays -b', 'Game Cannot Be Played!']],
  ['a track with auto play turned off', { wish: { autoPlay: false } }, []],
  ['a track without settings', { wish: null }, []],
  ['a build for a Mac on Windows', { target: forMac }, []],
  ['a build for another processor', { host: mac, target: { platform: 'macos', arch: 'x64' } }, []],
  ['a build for Linux on Linux', { host: { platform: 'linux', arch: 'x64' } }, []],
])(
  'after an automatic update: %s',
  async (_what, { host = windows, target = forWindows, wish = {}, ...given }, expected) => {
    const told: string[] = []
    await playUpdated(
      { track: { launch_argument: given.ofTrack ?? '' } as never, target },
      wish ? { autoPlay: true, launchArgument: null, ...wish } : undefined,
      {
        host,
        fetchDefaultArguments: async () => given.ofBuild ?? '',
        async play(launchArgument) {
          told.push(`plays ${launchArgument}`)
          return given.isBroken ? left(null) : right(null)
        },
        warn: (text) => void told.push(text),
      },
    )
    // An empty list means neither a start nor a warning.
    expect(told).toEqual(expected)
  },
)
