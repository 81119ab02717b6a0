import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import { PS4LaunchExits } from '../../../shared/devkits/ps4/errors.ts'
import { manualClock } from '../../../test/clock.ts'
import type { ManualClock } from '../../../test/clock.ts'
import { openDesk } from '../../../test/tools/devkits/desk.ts'
import type { Desk } from '../../../test/tools/devkits/desk.ts'
import { runningGame } from '../../../test/tools/playstation/console.ts'
import type { SamplePlayStation } from '../../../test/tools/playstation/console.ts'
import { readPackageFile } from '../../../test/tools/playstation/package-file.ts'
import {
  placeOrbisSDK,
  placeProsperoSDK,
  SAMPLE_PS4_DEVKITS,
  SAMPLE_PS5_DEVKITS,
} from '../../../test/tools/playstation/place-playstation-sdk.ts'
import { makeOrbisSDK } from '../ps4/orbis-sdk.ts'
import { makeProsperoSDK } from '../ps5/prospero-sdk.ts'
import { describeExit, makeLauncher } from './launcher.ts'
import type { Launcher } from './launcher.ts'

test.each([
  [240, true, 'PS4LaunchLoadFailedMayNeedReboot', null],
  [241, false, 'PS4LaunchLoadFailed', null],
  [242, false, 'PS4LaunchExitTextSeen', null],
  [243, false, 'PS4LaunchTimeout', null],
  [244, true, 'PS4LaunchKilled', null],
  [245, false, 'PS4LaunchStopped', null],
  [246, false, 'PS4LaunchTargetInUse', null],
  [1, true, 'PS4LaunchStopped', null],
  [null, true, 'PS4LaunchStopped', null],
  [0, false, 'PS4LaunchUnknownError', { code: 0, signal: null }],
])('exit code %s with cancelled = %s is reported as %s', (code, isCancelled, sign, data) => {
  expect(describeExit(PS4LaunchExits, { code, signal: null }, isCancelled).load).toEqual({ sign, data })
})

const [ps4, ps5] = [SAMPLE_PS4_DEVKITS[0]!, SAMPLE_PS5_DEVKITS[0]!]
const CONSOLES = [
  {
    name: 'PS4',
    place: placeOrbisSDK,
    makeSDK: makeOrbisSDK,
    devkit: ps4,
    titlePrefix: 'CUSA',
    target: `/t:${ps4.address}`,
    stopArgs: () => ['ctrl', 'pkill'],
  },
  {
    name: 'PS5',
    place: placeProsperoSDK,
    makeSDK: makeProsperoSDK,
    devkit: ps5,
    titlePrefix: 'PPSA',
    target: `/target:${ps5.address}`,
    stopArgs: (titleId: string) => ['ctrl', `/target:${ps5.address}`, 'application', 'kill', titleId],
  },
]

describe.each(CONSOLES)('$name', ({ name, place, makeSDK, devkit, titlePrefix, target, stopArgs }) => {
  let folder: string
  let desk: Desk<SamplePlayStation>
  let clock: ManualClock
  let launcher: Launcher
  let titleId: string
  let told: unknown[]
  beforeEach(async () => {
    for (const method of ['error', 'log'] as const) vi.spyOn(console, method).mockImplementation(() => {})
    folder = await mkdtemp(path.join(tmpdir(), 'launcher-'))
    await place({ sdkDir: folder, home: folder })
    desk = await openDesk(folder)
    const file = path.join(folder, 'Comet.pkg')
    await writeFile(file, 'a game')
    const title = (await readPackageFile(file, titlePrefix))!
    titleId = title.titleId
    await desk.plug({ ...devkit, titles: [title] })
    clock = manualClock()
    launcher = makeLauncher(makeSDK(folder), clock)
    told = []
    for (const event of ['statusChanged', 'exit', 'error'] as const)
      launcher.events.subscribe(event, (payload) => told.push([event, payload]))
  })
  afterEach(async () => {
    vi.restoreAllMocks()
    await rm(folder, { recursive: true, force: true, maxRetries: 5 })
  })

  const makeCommand = (launchArgument?: string) => ({
    hostName: devkit.address,
    appDirectory: folder,
    additionalData: { gameName: 'Comet' },
    ...(launchArgument !== undefined && { launchArgument }),
  })
  const runsOf = async (tool: string) => (await desk.runs()).filter(([first]) => first === tool)
  const ended = (how: 'Killed' | 'Stopped', command: object, stdout: unknown) => [
    'exit',
    {
      command: { ...command, titleId },
      message: { kind: 'error', load: { sign: `${name}Launch${how}`, data: null } },
      stdout,
    },
  ]

  test('a cancel stops the game on the devkit, after which the run tool ends by itself', async () => {
    const command = makeCommand('-width 1280 "Old Harbor"')
    const launching = launcher.launch(command)
    await expect.poll(async () => runningGame((await desk.devkits())[0]!)).not.toBeNull()
    expect(launcher.getStatus()).toEqual({ ...command, titleId })
    await launcher.launch(makeCommand())
    await clock.advance(2000)
    launcher.cancel()
    await launching
    expect(told).toEqual([
      ['statusChanged', command],
      ended('Killed', command, expect.stringMatching(/Launched Comet[^]*terminated/)),
      ['statusChanged', null],
    ])
    expect(await runsOf('run')).toEqual([['run', target, '/app', titleId, '-width', '1280', '"Old Harbor"']])
    expect(await runsOf('ctrl')).toEqual([stopArgs(titleId)])
  })

  test.each([
    ['the start', [100]],
    ['another cancel', [2000, 100]],
  ])('a cancel soon after %s kills the run tool', async (_, pauses) => {
    await desk.order({ command: 'run', end: 'waits' })
    const command = makeCommand()
    const launching = launcher.launch(command)
    await expect.poll(async () => (await runsOf('run')).length).toBe(1)
    for (const ms of pauses) {
      await clock.advance(ms)
      launcher.cancel()
    }
    await launching
    expect(told[1]).toEqual(ended('Stopped', command, expect.any(String)))
    // The first of two cancels was sent to the devkit, which did not know the game.
    await expect.poll(async () => (await runsOf('ctrl')).length).toBe(pauses.length - 1)
  })

  test('a game that makes way for another one is stopped on the devkit, if the tool can name the devkit', async () => {
    const launching = launcher.launch(makeCommand())
    await expect.poll(async () => runningGame((await desk.devkits())[0]!)).not.toBeNull()
    await clock.advance(2000)
    await launcher.endNow()
    await launching
    expect(launcher.getStatus()).toBeNull()
    expect(await runsOf('ctrl')).toEqual(name === 'PS5' ? [stopArgs(titleId)] : [])
  })

  test('a cancel between two games affects neither of them', async () => {
    async function playAndStop() {
      const launching = launcher.launch(makeCommand())
      await expect.poll(async () => runningGame((await desk.devkits())[0]!)).not.toBeNull()
      await clock.advance(2000)
      launcher.cancel()
      await launching
    }
    await playAndStop()
    await clock.advance(2000)
    launcher.cancel()
    await playAndStop()
    expect(await runsOf('ctrl')).toHaveLength(2)
  })

  test("only the output of a game's first seconds is kept", async () => {
    const until = path.join(folder, 'gate')
    await desk.order({ command: 'run', print: 'Loading', until })
    const now = vi.spyOn(clock, 'now')
    const launching = launcher.launch(makeCommand())
    // Called once at the start, and once at the first output.
    await expect.poll(() => now.mock.calls.length).toBe(2)
    await clock.advance(5000)
    await writeFile(until, '')
    await expect.poll(async () => runningGame((await desk.devkits())[0]!)).not.toBeNull()
    launcher.cancel()
    await launching
    expect(told[1]).toEqual(ended('Killed', makeCommand(), 'Loading'))
  })

  test('nothing is launched without a package or without a run tool', async () => {
    await rm(path.join(folder, 'Comet.pkg'))
    await launcher.launch(makeCommand())
    const missing = { kind: 'error', load: { sign: `${name}FindPkgMissing`, data: null } }
    expect(told).toEqual([
      ['statusChanged', makeCommand()],
      ['error', { command: makeCommand(), error: missing }],
      ['statusChanged', null],
    ])
    await writeFile(path.join(folder, 'Comet.pkg'), 'a game')
    await rm(makeSDK(folder).tools.run)
    await launcher.launch(makeCommand())
    const data = { code: expect.any(Number) as number, signal: null }
    expect(told[4]).toMatchObject([
      'exit',
      { message: { load: { sign: `${name}LaunchUnknownError`, data } } },
    ])
  })
})
