import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { anything } from '../../../shared/core/codec.ts'
import { makeSerializableErrorCodec } from '../../../shared/core/errors.ts'
import { left, right } from '../../../shared/core/result.ts'
import { hurriedClock } from '../../../test/clock.ts'
import { isRunning } from '../../processes/process-facts.ts'
import { makeInstallQueue } from './install-queue.ts'
import { makeInstallRunner } from './install-runner.ts'
import type { InstallSteps } from './install-steps.ts'

const InstallError = makeSerializableErrorCodec('InstallError', anything)

/** Each command is a script that takes the place of a tool. */
const steps: InstallSteps<string> = {
  label: 'test',
  installError: InstallError,
  findPackage: async () => right('/builds/game.pkg'),
  callTool: ({ command }) => ({ tool: process.execPath, args: ['-e', command] }),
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

const notStarted = {
  message: 'The program could not be started (ENOENT)',
  errno: expect.any(Number) as number,
}
const fails = 'process.stderr.write("no"); process.exitCode = 3'
const fail = () => {
  throw new Error('a mistake')
}

test.each<[string, Partial<InstallSteps<string>>, unknown[]]>([
  ['according to its exit code', {}, ['install-success', { code: 3 }]],
  [
    'with the output of the tool',
    { errorLogField: 'adbLog' },
    ['install-success', { code: 3, adbLog: 'no' }],
  ],
  [
    'as the platform decides',
    { judge: ({ fail: tell, file }, end) => tell(InstallError.make([file, end])) },
    [
      ['/builds/game.pkg', right({ code: 0, errorOutput: '' })],
      ['/builds/game.pkg', right({ code: 3, errorOutput: 'no' })],
    ],
  ],
  [
    'when its preparation fails',
    { prepare: async ({ command }) => left(InstallError.make(`prepared ${command}`)) },
    ['prepared 0', `prepared ${fails}`],
  ],
  ['without the tool', { callTool: () => ({ tool: '/nowhere', args: [] }) }, [notStarted, notStarted]],
  [
    'when the hub itself throws an error',
    { prepare: fail },
    [{ message: 'a mistake' }, { message: 'a mistake' }],
  ],
])('an install ends %s, and the next one starts', async (_, changes, ends) => {
  const { queue, told, isIdle } = start(changes)
  const commands = ['0', fails]
  for (const command of commands) queue.enqueue(command)
  await expect.poll(isIdle).toBe(true)
  expect(told).toEqual(commands.map((command, at) => [command, ends[at]]))
})

test('only the end of a long error output is kept', async () => {
  const { queue, told, isIdle } = start({ errorLogField: 'log' })
  queue.enqueue(`
    require('node:fs').writeSync(2, 'y'.repeat(5_000_000) + 'The disk is full')
    process.exitCode = 3`)
  await expect.poll(isIdle).toBe(true)
  const [[, data]] = told as [[string, { log: string }]]
  expect(data.log.length).toBe(100_000)
  expect(data.log).toMatch(/The disk is full$/)
})

test('an install that is cancelled while the devkit is prepared never starts', async () => {
  const callTool = vi.fn(steps.callTool)
  const { queue, told, isIdle } = start({
    callTool,
    async prepare({ command }) {
      queue.cancel(command)
      return right(null)
    },
  })
  queue.enqueue('0')
  await expect.poll(isIdle).toBe(true)
  expect(told).toEqual([['0', { code: null }]])
  expect(callTool).not.toHaveBeenCalled()
})

test.each([
  ['learns nothing about it', [], []],
  ['learns its result if they request the same install', ['0'], [['0', 'install-success']]],
])('a member who signs in during an install %s', async (_, asked, ends) => {
  const { queue, told, isIdle } = start({})
  queue.enqueue('0')
  queue.forgetAll()
  for (const command of asked) queue.enqueue(command)
  await expect.poll(isIdle).toBe(true)
  expect(told).toEqual(ends)
})

test('the next install does not wait for a server that the last tool has started', async () => {
  const { promise: serverId, resolve } = Promise.withResolvers<string>()
  const { queue, told, isIdle } = start({ readOutput: () => ({ onOutput: resolve }) })
  const command = `
    const wait = 'setInterval(() => {}, 1000)'
    const server = child_process.spawn(process.execPath, ['-e', wait], { stdio: 'inherit', detached: true })
    console.log(server.pid)
    server.unref()`
  queue.enqueue(command)
  await expect.poll(isIdle).toBe(true)
  expect(told).toEqual([[command, 'install-success']])
  const server = Number(await serverId)
  expect(isRunning(server)).toBe(true)
  process.kill(server)
})

test('the next install does not wait for programs that a cancelled tool has started', async () => {
  const { promise: childId, resolve } = Promise.withResolvers<string>()
  const { queue, told, isIdle } = start({ readOutput: () => ({ onOutput: resolve }) })
  const command = `
    const wait = 'setInterval(() => {}, 1000)'
    console.log(child_process.spawn(process.execPath, ['-e', wait], { stdio: 'inherit' }).pid)`
  queue.enqueue(command)
  const child = Number(await childId)
  queue.cancel(command)
  await expect.poll(isIdle).toBe(true)
  expect(told).toEqual([[command, { code: null }]])
  // On Windows it has already ended with the tool.
  if (isRunning(child)) process.kill(child)
})
