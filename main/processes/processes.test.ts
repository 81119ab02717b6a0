import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { chmod, mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { Readable } from 'node:stream'

import { afterAll, beforeAll, expect, test } from 'vitest'

import { BaseAppEvent } from '../../shared/core/events.ts'
import type { SubprocessLog } from '../../shared/frame/game-process.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { runChecksum, runChecksumFromStream, runChecksumWithProgressUpdater } from './checksum.ts'
import { runToEnd } from './run.ts'
import { makeSpawner } from './spawner.ts'

let folder: string
let appDirectory: string
beforeAll(async () => {
  folder = await mkdtemp(path.join(os.tmpdir(), 'hub-games-'))
  appDirectory = path.join(folder, 'game')
  await mkdir(appDirectory)
  await writeFile(path.join(folder, 'outside.sh'), '')
})
afterAll(() => rm(folder, { recursive: true }))

async function writeGame(name: string, script: string): Promise<void> {
  await writeFile(path.join(appDirectory, name), `#!/bin/sh\n${script}\n`)
  await chmod(path.join(appDirectory, name), 0o755)
}

class Controller extends BaseAppEvent<{ start: { playing: boolean }; log: SubprocessLog }> {
  abortController = new AbortController()
  starts: unknown[] = []
  logs: SubprocessLog[] = []
  isTalking = Promise.withResolvers<void>()
  constructor() {
    super()
    this.subscribe('log', (entry) => {
      this.logs.push(entry)
      this.isTalking.resolve()
    })
  }
  emitStart(payload: { playing: boolean }) {
    this.starts.push(payload)
  }
  text = (type: 'out' | 'err') =>
    this.logs.map((entry) => (entry.type === type ? entry.payload : '')).join('')
}

function launch(
  entryPoint: string,
  options: { args?: string[]; stdio?: 'pipe' | 'ignore'; platform?: NodePlatform } = {},
) {
  const stopSteps = new Set<() => unknown>()
  const controller = new Controller()
  const spawner = makeSpawner({
    platform: options.platform ?? 'linux',
    onStop(step) {
      stopSteps.add(step)
      return () => stopSteps.delete(step)
    },
  })
  const { args = [], stdio = 'pipe' } = options
  const env = { GREETING: 'hello', PATH: appDirectory }
  const result = spawner.spawn({ controller, control: { appDirectory }, entryPoint, env, args, stdio })
  return { controller, result, stopSteps }
}

test('a game gets its arguments, its own folder and exactly the given environment', async () => {
  await writeGame('talk.sh', 'printf "%s|" "$@" "$PWD" "$GREETING" "$HOME"; echo oops >&2; exit 3')
  const { controller, result, stopSteps } = launch('talk.sh', { args: ['-map', '"my map"', '-name="x"'] })
  if (result._tag === 'Left') throw new Error('not started')
  expect(await result.right.sessionEndPromise).toEqual({ _tag: 'Right', right: { code: 3, signal: null } })
  expect(controller.text('out')).toBe(`-map|my map|-name="x"|${appDirectory}|hello||`)
  expect(controller.text('err')).toBe('oops\n')
  expect(controller.logs.at(-1)).toEqual({ type: 'exit', code: 3, pid: result.right.pid })
  expect(stopSteps.size).toBe(0)
})

test.each(['abort', 'quit'])('a running game ends with %s', async (reason) => {
  await writeGame('play.sh', 'echo playing; exec /bin/sleep 60')
  const { controller, result, stopSteps } = launch('play.sh')
  if (result._tag === 'Left') throw new Error('not started')
  await controller.isTalking.promise
  if (reason === 'abort') controller.abortController.abort()
  else for (const step of stopSteps) step()
  const end = await result.right.sessionEndPromise
  expect(end).toEqual({ _tag: 'Right', right: { code: null, signal: 'SIGTERM' } })
})

test('on Windows an abort also ends what the game has started', async () => {
  await writeGame('play.sh', 'echo playing; exec /bin/sleep 60')
  await writeGame('taskkill', `echo "$@" > ${appDirectory}/killed`)
  const { PATH } = process.env
  process.env['PATH'] = `${appDirectory}:${PATH}`
  const { controller, result } = launch('play.sh', { platform: 'win32' })
  if (result._tag === 'Left') throw new Error('not started')
  await controller.isTalking.promise
  controller.abortController.abort()
  await result.right.sessionEndPromise
  process.env['PATH'] = PATH
  const readKilled = () => readFile(path.join(appDirectory, 'killed'), 'utf8')
  await expect.poll(readKilled).toBe(`/pid ${result.right.pid} /T\n`)
})

test('on macOS the system opens the game and waits for it', async () => {
  await writeGame('open', 'printf "%s|" "$@"')
  await writeGame('game.app', '')
  const { controller, result } = launch('game.app', { args: ['-x'], platform: 'darwin' })
  if (result._tag === 'Left') throw new Error('not started')
  await result.right.sessionEndPromise
  expect(controller.text('out')).toBe(`-W|${appDirectory}/game.app|--args|-x|`)
})

test.each(['missing.exe', '../outside.sh'])(
  '%s is reported as missing, after the start',
  async (entryPoint) => {
    const { controller, result } = launch(entryPoint)
    expect(result).toMatchObject({
      left: {
        load: {
          sign: 'SpawnerError',
          data: { type: 'missingFile', payload: { control: { appDirectory }, entryPoint } },
        },
      },
    })
    expect(controller.starts).toEqual([{ playing: true }])
    expect(controller.logs).toEqual([])
  },
)

test('a file that is no program ends the session with a failure that tells no arguments', async () => {
  await writeFile(path.join(appDirectory, 'notes.txt'), '')
  const { result } = launch('notes.txt', { args: ['--login-code=secret'], stdio: 'ignore' })
  if (result._tag === 'Left') throw new Error('not started')
  const end = await result.right.sessionEndPromise
  expect(end).toMatchObject({ left: { load: { data: { type: 'runtime', payload: { code: 'EACCES' } } } } })
  expect(JSON.stringify(end)).not.toContain('secret')
})

test.each([
  [0, 1],
  [3 * 65_536, 4],
])('the digest of %i bytes reports its progress %i times', async (bytes, reports) => {
  const file = path.join(appDirectory, 'content')
  const content = Buffer.alloc(bytes, 'x')
  await writeFile(file, content)
  let progress = 0
  const hex = await runChecksumWithProgressUpdater(file, 65_536, (pieces) => (progress += pieces))
  expect(hex).toBe(createHash('sha256').update(content).digest('hex'))
  expect(progress).toBe(reports)
  expect(await runChecksum(file)).toBe(hex)
})

test('a digest fails by name for an unknown algorithm and for a broken stream', async () => {
  const broken = new Readable({ read: () => broken.destroy(new Error('gone')) })
  const missing = createReadStream(path.join(appDirectory, 'none'))
  const isClosed = new Promise<void>((resolve) => missing.once('close', () => resolve()))
  expect(await runChecksumFromStream(missing, 'no-such')).toMatchObject({
    left: { load: { sign: 'ChecksumDigestInvalidError' } },
  })
  await isClosed
  expect(await runChecksumFromStream(broken, 'sha256')).toMatchObject({
    left: { load: { sign: 'ChecksumReadStreamError' } },
  })
  await expect(runChecksum(path.join(appDirectory, 'none'))).rejects.toThrow('ENOENT')
})

/** Asks for a program while no file can be opened any more, and prints how that ended. */
const WITHOUT_FILES = `
  import { openSync } from 'node:fs'
  import { runToEnd } from '${new URL('./run.ts', import.meta.url).href}'
  try { while (true) openSync('/dev/null') } catch {}
  runToEnd('true', []).then(({ left }) => console.log(left.code))`

test('a program that cannot be started for want of open files fails by name', async () => {
  const command = 'ulimit -n 64; exec "$0" --input-type=module -e "$1"'
  const run = await runToEnd('sh', ['-c', command, process.execPath, WITHOUT_FILES])
  expect(run).toMatchObject({ right: { output: 'EMFILE\n' } })
})
