import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { Readable } from 'node:stream'

import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'

import { BaseAppEvent } from '../../shared/core/events.ts'
import { isLeft, left } from '../../shared/core/result.ts'
import type { SubprocessLog } from '../../shared/frame/game-process.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'
import { manualClock } from '../../test/clock.ts'
import { isWindows } from '../../test/test-platform.ts'
import { writeProgram } from '../../test/tools/place-program.ts'
import { runChecksum, runChecksumFromStream, runChecksumWithProgressUpdater } from './checksum.ts'
import { makeCommandLine } from './command-line.ts'
import { endProcessTree } from './end-process-tree.ts'
import { identifyProcess, isStillProcess } from './identify-process.ts'
import { isRunning } from './process-facts.ts'
import { runToEnd } from './run.ts'
import { makeSpawner } from './spawner.ts'

let folder: string
let appDirectory: string
beforeAll(async () => {
  folder = await mkdtemp(path.join(os.tmpdir(), 'hub-games-'))
  appDirectory = path.join(folder, 'game')
  await mkdir(appDirectory)
  await writeFile(path.join(folder, 'outside.exe'), '')
})
afterAll(() => rm(folder, { recursive: true }))

const writeGame = (name: string, source: string) => writeProgram(path.join(appDirectory, name), source)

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

async function launch(
  entryPoint: string,
  options: { args?: string[]; stdio?: 'pipe' | 'ignore'; platform?: NodePlatform } = {},
) {
  const stopSteps = new Set<() => unknown>()
  const controller = new Controller()
  const spawner = makeSpawner({
    platform: options.platform ?? (process.platform as NodePlatform),
    onStop(step) {
      stopSteps.add(step)
      return () => stopSteps.delete(step)
    },
  })
  const { args = [], stdio = 'pipe' } = options
  const env = { GREETING: 'hello', PATH: appDirectory }
  const result = await spawner.spawn({ controller, control: { appDirectory }, entryPoint, env, args, stdio })
  return { controller, result, stopSteps }
}

/** Prints the arguments, the folder and the environment that a game gets, in one line. */
const TALK = `
const { GREETING, HOME } = process.env
console.log(JSON.stringify([process.argv.slice(2), process.cwd(), GREETING, HOME]))`

test('a game gets its arguments, its own folder and exactly the given environment', async () => {
  await writeGame('talk.exe', `${TALK}; console.error('oops'); process.exitCode = 3`)
  const { controller, result, stopSteps } = await launch('talk.exe', {
    args: ['-map', '"my map"', '-name="x"'],
  })
  if (isLeft(result)) throw new Error('not started')
  expect(await result.right.sessionEndPromise).toEqual({ code: 3, signal: null })
  expect(JSON.parse(controller.text('out'))).toEqual([
    ['-map', 'my map', '-name="x"'],
    appDirectory,
    'hello',
    null,
  ])
  expect(controller.text('err')).toBe('oops\n')
  expect(controller.logs.at(-1)).toEqual({ type: 'exit', code: 3, pid: result.right.pid })
  expect(stopSteps.size).toBe(0)
})

/** Many games come with a small program that starts the real game and waits for it. */
const STARTER = `
import { spawn } from 'node:child_process'
const game = spawn(process.execPath, ['-e', 'console.log(process.pid); setInterval(() => {}, 1000)'], { stdio: 'inherit' })
game.on('exit', () => process.exit(0))`

test.each(['abort', 'quit'])(
  'a running game ends on %s, also when a small program has started it',
  async (reason) => {
    await writeGame('starter.exe', STARTER)
    const { controller, result, stopSteps } = await launch('starter.exe')
    if (isLeft(result)) throw new Error('not started')
    await controller.isTalking.promise
    const game = Number(controller.text('out'))
    expect(isRunning(game)).toBe(true)
    if (reason === 'abort') controller.abortController.abort()
    else for (const step of stopSteps) await step()
    expect(await result.right.sessionEndPromise).toEqual({ code: null, signal: 'SIGTERM' })
    await expect.poll(() => isRunning(game)).toBe(false)
  },
)

const RECORD_ARGUMENTS = (record: string) => `
import { writeFileSync } from 'node:fs'
writeFileSync(${JSON.stringify(record)}, JSON.stringify(process.argv.slice(2)))`

/** Until the test ends, programs in this folder are found before those of the system. */
function useTools(folder: string) {
  vi.stubEnv('PATH', `${folder}:${process.env['PATH']}`)
  onTestFinished(() => void vi.unstubAllEnvs())
}

/** A fake `taskkill`: with "/F" it kills the game, otherwise it runs `ask`. Fails when the game has already ended. */
const writeTaskkill = (record: string, ask: string) =>
  writeGame(
    'taskkill',
    `import { appendFileSync } from 'node:fs'
    const [, pid, ...options] = process.argv.slice(2)
    process.kill(Number(pid), 0)
    appendFileSync(${JSON.stringify(record)}, options.join(' ') + '\\n')
    if (options.includes('/F')) process.kill(Number(pid), 'SIGKILL')
    else { ${ask} }`,
  )

const SAVES = `
process.on('SIGTERM', () => { console.log('saved'); process.exit(0) })
console.log(1); setInterval(() => {}, 1000)`

test.skipIf(isWindows).each([
  [
    'saves when it is asked to end',
    "console.log('SUCCESS'); process.kill(Number(pid))",
    ['/T'],
    '1\nsaved\n',
  ],
  ['without a window is ended by force', "console.error('ERROR'); process.exit(1)", ['/T', '/T /F'], '1\n'],
])('on Windows a game %s', async (name, ask, calls, output) => {
  const record = path.join(folder, name)
  await writeGame('play.exe', SAVES)
  await writeTaskkill(record, ask)
  useTools(appDirectory)
  const { controller, result } = await launch('play.exe', { platform: 'win32' })
  if (isLeft(result)) throw new Error('not started')
  await controller.isTalking.promise
  controller.abortController.abort()
  expect(await result.right.sessionEndPromise).toEqual({ code: null, signal: 'SIGTERM' })
  expect(controller.text('out')).toBe(output)
  expect((await readFile(record, 'utf8')).trim().split('\n')).toEqual(calls)
})

test.skipIf(isWindows)('on Windows a game that does not close is killed after two seconds', async () => {
  const record = path.join(folder, 'asked in vain')
  await writeTaskkill(record, "console.log('SUCCESS')")
  useTools(appDirectory)
  const game = spawn(process.execPath, ['-e', 'setInterval(() => {}, 1000)'], { stdio: 'ignore' })
  const clock = manualClock()
  const end = endProcessTree(game.pid!, 'win32', { isGame: true, clock })
  await vi.waitFor(() => expect(clock.pending()).toBe(1))
  await clock.advance(1900)
  expect(await readFile(record, 'utf8')).toBe('/T\n')
  await clock.advance(100)
  await end
  expect(await readFile(record, 'utf8')).toBe('/T\n/T /F\n')
})

/** "Gerät.exe" as a German console prints it, and a name with letters that its code page lacks. */
test.skipIf(isWindows).each([
  ['C:\\Games\\Gerät.EXE', '"Ger\x84t.exe","7","Console"', true],
  ['C:\\Games\\游戏.exe', '"??.exe","7","Console"', true],
  ['C:\\Games\\Comet.exe', '"Gamet.exe","7","Console"', false],
  ['C:\\Games\\Comet.exe', 'INFO: none', false],
])('whether %s still runs on Windows is read from %j', async (program, printed, isStillRunning) => {
  const tools = path.join(folder, 'tools')
  await writeProgram(path.join(tools, 'chcp'), "console.log('Aktive Codepage: 850.')")
  await writeProgram(
    path.join(tools, 'tasklist'),
    `process.stdout.write(${JSON.stringify(printed)}, 'latin1')`,
  )
  useTools(tools)
  const description = await identifyProcess(7, 'win32', program)
  expect(await isStillProcess(7, description!, 'win32')).toBe(isStillRunning)
})

test('on macOS a game is started through "open", which waits for its end', async () => {
  await writeGame('open', TALK)
  await writeFile(path.join(appDirectory, 'game.app'), '')
  const { controller, result } = await launch('game.app', { args: ['-x'], platform: 'darwin' })
  if (isLeft(result)) throw new Error('not started')
  await result.right.sessionEndPromise
  const [args] = JSON.parse(controller.text('out')) as string[][]
  expect(args).toEqual(['-W', path.join(appDirectory, 'game.app'), '--args', '-x'])
})

test.each(['missing.exe', '../outside.exe'])(
  '%s is reported as missing, after the start was announced',
  async (entryPoint) => {
    const { controller, result } = await launch(entryPoint)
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

test('a game that the system refuses to start fails without revealing its arguments', async () => {
  await writeFile(path.join(appDirectory, 'notes.txt'), '')
  const { result } = await launch('notes.txt', { args: ['--login-code=secret'], stdio: 'ignore' })
  expect(result).toMatchObject({ left: { load: { data: { type: 'runtime' } } } })
  expect(JSON.stringify(result)).not.toContain('secret')
})

/** Arguments that a shell could misread. A game behind a batch file must get them unchanged. */
const SHELL_WORDS = [
  '-q=low',
  'a b',
  'c&calc',
  '(x|y)>z',
  '^',
  'C:\\My Games\\',
  '!a!',
  '*.ts',
  "it's",
  '',
  'plain',
]

test('a batch file runs in the command shell, which finds nothing special in its arguments', () => {
  const program = 'C:\\My Games\\Comet.BAT'
  const line = makeCommandLine(program, SHELL_WORDS, 'win32')
  const quoted = String.raw`"${program}" "-q=low" "a b" "c&calc" "(x|y)>z" "^" "C:\My Games\\" "!a!" "*.ts" "it's" "" plain`
  expect(line).toMatchObject({ right: { args: ['/d', '/s', '/c', `"${quoted}"`], isVerbatim: true } })
  for (const word of ['%PATH%', '"', 'a\r', 'a\nb']) {
    expect(makeCommandLine(program, [word], 'win32')).toEqual(left(null))
  }
  expect(makeCommandLine('Comet.exe', ['%PATH%'], 'win32')).toMatchObject({ right: { args: ['%PATH%'] } })
  expect(makeCommandLine('Comet.bat', ['%PATH%'], 'linux')).toMatchObject({ right: { program: 'Comet.bat' } })
})

test.runIf(isWindows)('a game that is started by a batch file gets its arguments on Windows', async () => {
  const record = path.join(folder, 'arguments')
  await writeGame('game.exe', RECORD_ARGUMENTS(record))
  await writeFile(path.join(appDirectory, 'Play it.bat'), '@"%~dp0game.exe" %*\r\n@exit /b 7\r\n')
  const { result } = await launch('Play it.bat', { args: SHELL_WORDS })
  if (isLeft(result)) throw new Error('not started')
  expect(await result.right.sessionEndPromise).toEqual({ code: 7, signal: null })
  expect(JSON.parse(await readFile(record, 'utf8'))).toEqual(SHELL_WORDS)
  expect(await launch('Play it.bat', { args: ['%PATH%'] })).toMatchObject({ result: { _tag: 'Left' } })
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

test('a digest fails with a named error for an unknown algorithm and for a broken stream', async () => {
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

/** Runs a program when no more files can be opened, and prints the error code. */
const WITHOUT_FILES = `
  import { openSync } from 'node:fs'
  import { runToEnd } from '${new URL('./run.ts', import.meta.url).href}'
  try { while (true) openSync('/dev/null') } catch {}
  runToEnd('true', []).then(({ left }) => console.log(left.code))`

test.skipIf(isWindows)('with too many open files a program fails to start with EMFILE', async () => {
  const command = 'ulimit -n 64; exec "$0" --input-type=module -e "$1"'
  const run = await runToEnd('sh', ['-c', command, process.execPath, WITHOUT_FILES])
  expect(run).toMatchObject({ right: { output: 'EMFILE\n' } })
})
