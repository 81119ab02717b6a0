import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { anything } from '../../../shared/core/codec.ts'
import { makeSerializableErrorCodec } from '../../../shared/core/errors.ts'
import { left, right } from '../../../shared/core/result.ts'
import { hurriedClock } from '../../../test/clock.ts'
import { makeInstallQueue } from './install-queue.ts'
import { makeInstallRunner } from './install-runner.ts'
import type { InstallSteps } from './install-steps.ts'

const InstallError = makeSerializableErrorCodec('InstallError', anything)

/** Commands are shell scripts that stand in for a tool. */
const steps: InstallSteps<string> = {
  label: 'test',
  installError: InstallError,
  findPackage: async () => right('/builds/game.pkg'),
  callTool: ({ command }) => ({ tool: '/bin/sh', args: ['-c', command] }),
}

function start(changes: Partial<InstallSteps<string>>) {
  const queue = makeInstallQueue<string>((one, other) => one === other)
  const runner = makeInstallRunner(queue, { ...steps, ...changes }, hurriedClock(20))
  const told: unknown[] = []
  runner.events.subscribe('message', ({ command, body }) => told.push([command, body.type]))
  runner.events.subscribe('error', ({ command, body }) => told.push([command, body.load.data]))
  const isIdle = () => queue.getReadonlyQueue().length === 0
  return { queue, told, isIdle }
}

beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
afterEach(() => void vi.restoreAllMocks())

const notStarted = { message: 'The program could not be started (ENOENT)', errno: -2 }
const fail = () => {
  throw new Error('a mistake')
}

test.each<[string, Partial<InstallSteps<string>>, unknown[]]>([
  ['by exit code', {}, ['install-success', { code: 3 }]],
  ['with what the tool wrote', { errorLogField: 'adbLog' }, ['install-success', { code: 3, adbLog: 'no\n' }]],
  [
    'as the platform judges it',
    { judge: ({ fail: tell, file }, end) => tell(InstallError.make([file, end])) },
    [
      ['/builds/game.pkg', right({ code: 0, errorOutput: '' })],
      ['/builds/game.pkg', right({ code: 3, errorOutput: 'no\n' })],
    ],
  ],
  [
    'before it has begun',
    { prepare: async ({ command }) => left(InstallError.make(`prepared ${command}`)) },
    ['prepared exit 0', 'prepared echo no >&2; exit 3'],
  ],
  ['without the tool', { callTool: () => ({ tool: '/nowhere', args: [] }) }, [notStarted, notStarted]],
  ['with a mistake of ours', { prepare: fail }, [{ message: 'a mistake' }, { message: 'a mistake' }]],
])('an install ends %s, and the next one has its turn', async (_, changes, ends) => {
  const { queue, told, isIdle } = start(changes)
  const commands = ['exit 0', 'echo no >&2; exit 3']
  for (const command of commands) queue.enqueue(command)
  await expect.poll(isIdle).toBe(true)
  expect(told).toEqual(commands.map((command, at) => [command, ends[at]]))
})

test('of a tool that never stops complaining the end is kept', async () => {
  const { queue, told, isIdle } = start({ errorLogField: 'log' })
  queue.enqueue('yes | head -c 5000000 >&2; echo "The disk is full" >&2; exit 3')
  await expect.poll(isIdle).toBe(true)
  const [[, data]] = told as [[string, { log: string }]]
  expect(data.log.length).toBe(100_000)
  expect(data.log).toMatch(/The disk is full\n$/)
})

test('a cancelled tool is not waited for when what it has started goes on', async () => {
  const { promise: childId, resolve } = Promise.withResolvers<string>()
  const { queue, told, isIdle } = start({ readOutput: () => ({ onOutput: resolve }) })
  const command = 'sleep 60 & echo "$!"; wait'
  queue.enqueue(command)
  const child = Number(await childId)
  queue.cancel(command)
  await expect.poll(isIdle).toBe(true)
  expect(told).toEqual([[command, { code: null }]])
  process.kill(child)
})
