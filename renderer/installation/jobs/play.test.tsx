import { expect, test, vi } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { makeSpawnerError } from '../../../shared/frame/game-process.ts'
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'
import type { ExecuteFn } from '../action-override.ts'
import { makeKnown } from '../samples/make-known.ts'
import type { Sample } from '../samples/make-known.ts'
import { makeStandInEngine } from '../samples/stand-in-engine.ts'
import { makeStudioCalls } from '../studio-calls.ts'
import type { CardTools } from './card-jobs.ts'
import { playWithMyLaunchArguments } from './custom-play.tsx'
import { nextStepOfLink } from './link.tsx'
import { play } from './play.tsx'

const ready: Sample = { track: 'Desktop', state: 'ready', launchArguments: '-windowed' }
const playtest = { id: 'friday', start_time: null, end_time: null, upcoming_time: null }

function makeTools(sample: Sample, start: ExecuteFn) {
  const { engine, asked } = makeStandInEngine({ apis: { doExecute: vi.fn(start) } })
  const ask = vi.fn(async () => null)
  const wishToPlay = vi.fn()
  const notify = { warn: vi.fn() }
  const tools = { known: makeKnown(sample), engine, ask, wishToPlay, notify } as unknown as CardTools
  return { tools, engine, asked, ask, wishToPlay, notify }
}

test.each([
  ['in_progress', 'friday'],
  ['upcoming', ''],
] as const)("a game gets its player's id, and the playtest's id while that is %s", async (state, id) => {
  const channel = { playtest: { ...playtest, state } }
  const { tools, engine } = makeTools({ ...ready, channel }, async () => right({ pid: 7 }))
  await play.run(tools)
  expect(engine.actionApis.doExecute).toHaveBeenCalledWith(
    expect.objectContaining({
      launchArgument: '-windowed',
      envVars: {
        NIMBREL_VAR_IAM_USER_ID: 'member',
        NIMBREL_VAR_PLAYTEST_ID: id,
        NIMBRELSDK_FLAG_CREATE_SESSION_V2: '1',
      },
    }),
  )
})

test("a member's own variables cannot replace the player's id", async () => {
  const { tools, engine, ask } = makeTools(ready, async () => right({ pid: 7 }))
  const additionalEnvVars = { NIMBREL_VAR_IAM_USER_ID: 'luis', LANG: 'de' }
  ask.mockResolvedValue({ launchArgument: '-log', additionalEnvVars } as never)
  await playWithMyLaunchArguments.run(tools)
  const envVars = expect.objectContaining({ NIMBREL_VAR_IAM_USER_ID: 'member', LANG: 'de' }) as object
  expect(engine.actionApis.doExecute).toHaveBeenCalledWith(
    expect.objectContaining({ launchArgument: '-log', envVars }),
  )
})

test.each([
  ['the launch arguments that the card shows', { defaultLaunchArguments: '-lang=en' }, '-lang=en', 0],
  ['no launch arguments and shows a warning', {}, '', 1],
])('while the studio does not answer, Play uses %s', async (_, known, launchArgument, warnings) => {
  const { tools, engine, notify } = makeTools({ ...ready, launchArguments: '', ...known }, async () =>
    right({ pid: 7 }),
  )
  const apiAsyncParam = { getSessionFn: async () => null } as APIAsyncParam
  const studio = makeStudioCalls({ apiAsyncParam, namespace: 'quayside', userId: 'member' })
  engine.studio.fetchLaunchArguments = studio.fetchLaunchArguments
  await play.run(tools)
  expect(engine.actionApis.doExecute).toHaveBeenCalledWith(expect.objectContaining({ launchArgument }))
  expect(notify.warn).toHaveBeenCalledTimes(warnings)
})

test('a missing executable first shows an error, then the next press verifies and plays the build', async () => {
  vi.useFakeTimers()
  const payload = { control: { appDirectory: 'D:\\Isle' }, entryPoint: 'game.exe' }
  const missing = left(makeSpawnerError({ type: 'missingFile', payload }))
  const { tools, asked, ask, wishToPlay } = makeTools(ready, async () => missing)
  await play.run(tools)
  expect(ask).toHaveBeenCalledOnce()

  const again = play.run(tools)
  await vi.runAllTimersAsync()
  await again
  expect(asked).toEqual(['verify'])
  expect(wishToPlay).toHaveBeenCalledOnce()
  expect(ask).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test.each<[string, Sample, ReturnType<typeof nextStepOfLink>]>([
  ['installs a missing build', { track: 'Desktop' }, 'install'],
  ['waits for a download', { ...ready, state: 'downloading' }, null],
  ['updates first', { ...ready, hasUpdate: true }, 'update'],
  [
    'waits while the next build is being uploaded',
    { ...ready, hasUpdate: true, plainStatus: 'UPLOADING' },
    null,
  ],
  ['plays the head', ready, 'play'],
  ['does not start a running game again', { ...ready, state: 'playing' }, 'already playing'],
  ['does nothing without a subscription', { ...ready, known: { subscribed: false } }, null],
])('a link to play %s', (_, sample, step) => expect(nextStepOfLink(makeKnown(sample), 'play')).toBe(step))

test.each<[string, Sample, ReturnType<typeof nextStepOfLink>]>([
  ['installs a missing build', { track: 'Desktop' }, 'install'],
  ['leaves a running download alone', { ...ready, state: 'downloading' }, 'nothing more'],
  ['does not start the game', ready, 'nothing more'],
])('a link to download %s', (_, sample, step) =>
  expect(nextStepOfLink(makeKnown(sample), 'download')).toBe(step),
)
