import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import { serialize } from 'node:v8'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { makeChannelSubscriber } from '../../../shared/bridge/client.ts'
import { LogChannels } from '../../../shared/frame/logs.ts'
import { DEFAULT_APP_SETTING } from '../../../shared/frame/settings.ts'
import { hurriedClock } from '../../../test/clock.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHubOptions } from '../../../test/harness/hub.ts'
import { PATIENCE_MS } from '../../../test/patience.ts'
import { isWindows } from '../../../test/test-platform.ts'
import { makeDevelopmentSecrets } from '../../shell/common/development-secrets.ts'
import { memoryShell } from '../../shell/memory/memory-shell.ts'
import type { MemoryShell } from '../../shell/memory/memory-shell.ts'
import { MainApplicationErrorHandler } from '../../frame/fatal-errors.ts'
import { startUpOrder } from '../features.ts'
import { secondStarts } from '../../frame/held-calls.ts'
import { scopedLogSettled } from '../../frame/logs/logs.ts'
import { makeQuitGate } from '../../frame/quit-gate.ts'
import { startHub } from '../start.ts'
import type { StartTestOptions } from './hub-process.ts'

let folder: string
beforeEach(async () => {
  folder = await mkdtemp(path.join(os.tmpdir(), 'hub-start-'))
})
afterEach(() => rm(folder, { recursive: true }))

const program = fileURLToPath(new URL('./hub-process.ts', import.meta.url))

/** Starts a hub process. `output` resolves to "started", or to the text of the dialog that ended the start. */
function startProcess(options: StartTestOptions) {
  const child = spawn(process.execPath, [program, JSON.stringify(options)], {
    stdio: ['pipe', 'pipe', 'inherit'],
  })
  let output = ''
  const hasSpoken = Promise.withResolvers<void>()
  child.stdout.setEncoding('utf8').on('data', (text: string) => {
    output += text
    hasSpoken.resolve()
  })
  const ended = new Promise<number | string | null>((resolve) => {
    child.once('close', (code, signal) => resolve(signal ?? code))
  })
  return {
    ended,
    output: async () => {
      await Promise.race([hasSpoken.promise, ended])
      return output.trim()
    },
    quit() {
      child.stdin.end()
      return ended
    },
  }
}

/** A program that goes on printing after the process that started it has closed the pipe. */
const TALKER = `
  import { logUnhandledErrors } from '${new URL('../../frame/this-machine.ts', import.meta.url).href}'
  logUnhandledErrors()
  for (let line = 0; line < 20; line++) {
    console.error(line)
    await new Promise(setImmediate)
  }`

test('a hub goes on when the other end of its output closes', async () => {
  const options = { timeout: PATIENCE_MS, killSignal: 'SIGKILL' } as const
  const child = spawn(process.execPath, ['--input-type=module', '-e', TALKER], options)
  child.stderr.once('data', () => child.stderr.destroy())
  expect(await once(child, 'exit')).toEqual([0, null])
})

const KEPT = {
  'persist/setting': JSON.stringify({
    ...DEFAULT_APP_SETTING,
    cardSize: 'mini',
    isDefaultDownloadDirUpdated: true,
  }),
  'persist/local-device-group': '[]',
  'app-storage/appdata/download-manager/dbdirectory.json': '{"map":[{"path":"/games"}],"default":"/games"}',
}

/** Writes files that a member would miss, and a temporary file that an interrupted write has left. */
async function fillUserData(userData: string): Promise<void> {
  const write = async (name: string, content: string | Uint8Array) => {
    await mkdir(path.dirname(path.join(userData, name)), { recursive: true })
    await writeFile(path.join(userData, name), content)
  }
  for (const [name, content] of Object.entries(KEPT)) await write(name, content)
  await write('persist/setting.0a1b2c3d.tmp', '{"auto')
  const payload = Buffer.from(JSON.stringify({ iat: 1, exp: 8e12 })).toString('base64url')
  const tokens = { access_token: `.${payload}.`, refresh_token: 'r', expires_in: 1, client_id: 'c' }
  const session = serialize({ ...tokens, namespace: 'n', user_id: 'u', roles: [] })
  await write('persist/user-session', await makeDevelopmentSecrets(() => userData).protect(session))
}

/** Stands for the certificate of a firewall that inspects encrypted traffic and signs it again. */
const CERTIFICATE = `-----BEGIN CERTIFICATE-----
MIIBfDCCASOgAwIBAgIUMxzxKSgRday55KH9DXKUe2IvCgQwCgYIKoZIzj0EAwIw
EzERMA8GA1UEAwwIRmlyZXdhbGwwIBcNMjcwMTAyMDgwOTI0WhgPMjEyNjEyMDkw
ODA5MjRaMBMxETAPBgNVBAMMCEZpcmV3YWxsMFkwEwYHKoZIzj0CAQYIKoZIzj0D
AQcDQgAEYTN554yy8fzJ08cULGuvcWncm4p0ACig1dsD73uG8u4m44PQ6cTH4A1U
mkpAqvHK6psOkpIt+uNXkHiBj3rEZaNTMFEwHQYDVR0OBBYEFDJKZSYUr1uUgLsY
4raR+BrafOlQMB8GA1UdIwQYMBaAFDJKZSYUr1uUgLsY4raR+BrafOlQMA8GA1Ud
EwEB/wQFMAMBAf8wCgYIKoZIzj0EAwIDRwAwRAIgJ/G3WBgaqEwtEeAkOkYNY2aU
QkQJ781Lug4Wl+O+6ZoCIGqJb9xEayyJDbo9wxlRWU95ixgoNx5TafjfkJP1Lv4n
-----END CERTIFICATE-----`

const TRUSTING = `
  import tls from 'node:tls'
  import { trustSystemCertificates } from '${new URL('../../frame/this-machine.ts', import.meta.url).href}'
  trustSystemCertificates()
  process.stdout.write(tls.getCACertificates('default').join())`

// Only Linux lets a test choose the system's certificates.
test.runIf(process.platform === 'linux')('the hub trusts the certificates of the system', async () => {
  const file = path.join(folder, 'system.pem')
  await writeFile(file, CERTIFICATE)
  const env = { ...process.env, SSL_CERT_FILE: file }
  const { stdout } = spawnSync(process.execPath, ['--input-type=module', '-e', TRUSTING], { env })
  expect(stdout.toString()).toContain(CERTIFICATE)
})

test('a hub that was killed at any step of its start can be started again without losing data', async () => {
  const steps = startUpOrder.flat().map((feature) => feature.name)
  expect(new Set(steps).size).toBe(steps.length)
  const lanes = Array.from({ length: 4 }, (_, lane) => steps.filter((_step, at) => at % 4 === lane))
  await Promise.all(
    lanes.map(async (killedAt, lane) => {
      const home = path.join(folder, String(lane))
      const userData = path.join(home, 'Kelvo Hub')
      await fillUserData(userData)
      for (const step of killedAt) {
        const hub = startProcess({ folder: home, speed: 20, killedAt: step })
        expect([step, await hub.ended]).toEqual([step, isWindows ? 1 : 'SIGKILL'])
      }
      const hub = startProcess({ folder: home, speed: 20 })
      expect(await hub.output()).toBe('started')
      expect(await hub.quit()).toBe(0)
      expect((await readdir(path.join(userData, 'persist'))).toSorted()).toEqual([
        'local-device-group',
        'setting',
        'user-session',
      ])
      for (const [name, content] of Object.entries(KEPT)) {
        expect(await readFile(path.join(userData, name), 'utf8')).toBe(content)
      }
    }),
  )
})

test('when several hubs start at once on the same data, only one keeps running', async () => {
  const hubs = Array.from({ length: 4 }, () => startProcess({ folder, speed: 2 }))
  const outputs = await Promise.all(hubs.map((hub) => hub.output()))
  expect(outputs.toSorted()).toEqual([
    ...Array.from({ length: 3 }, () => expect.stringContaining('LockError Kelvo Hub cannot be opened')),
    'started',
  ])
  expect(
    (await Promise.all(hubs.map((hub) => hub.quit()))).toSorted((a, b) => Number(a) - Number(b)),
  ).toEqual([0, 1, 1, 1])
})

/**
 * Restarts a hub after `change` has altered its files. Returns the exit status, or "running", and the dialogs shown.
 */
async function startOver(
  change: (userDataDir: string) => void,
  options: TestHubOptions = {},
): Promise<{ status: number | 'running'; messages: string[] }> {
  const hub = await startTestHub()
  const { userDataDir } = hub.hub
  let shell: MemoryShell | undefined
  const prepare = (made: MemoryShell) => {
    shell = made
    change(userDataDir)
  }
  const isRunning = await hub.restart({ ...options, prepare }).then(
    () => true,
    () => false,
  )
  const boxes = (shell?.recorded('messageBox') ?? []) as { title: string; message: string }[]
  const status = isRunning ? 'running' : await shell!.ended
  await hub.stop()
  return { status, messages: boxes.map((box) => `${box.title}: ${box.message}`) }
}

const inPlaceOf = (name: string, content: string | null) => (userDataDir: string) => {
  const file = path.join(userDataDir, name)
  rmSync(file, { recursive: true, force: true })
  if (content === null) mkdirSync(file)
  else writeFileSync(file, content)
}
const TITLE = 'Unable to initialize Kelvo Hub: '

// These run in a process of their own, because a failed start keeps its lock until the process ends.
test.each([
  ['log', 'a file', TITLE + 'Failed to initialize log file. Please contact our support.'],
  ['app-storage', 'a file', TITLE + 'Failed initializing data directory. Please contact our support.'],
  [
    'app-storage/appdata/download-manager/dbcontrol.json',
    'no list of builds',
    TITLE + 'Failed to initialize download manager. Please contact our support.',
  ],
])('a start ends with a dialog if %s is %s', async (name, content, message) => {
  const userData = path.join(folder, 'Kelvo Hub')
  await mkdir(path.dirname(path.join(userData, name)), { recursive: true })
  inPlaceOf(name, content)(userData)
  const hub = startProcess({ folder, speed: 1000 })
  expect([await hub.output(), await hub.ended]).toEqual([message, 1])
})

const damages: [string, string | null][] = [
  ['empty', ''],
  ['cut off', '{"map":['],
  ['unreadable', null],
]
test.each(
  ['persist/setting', 'persist/track-local-launch-args', 'log/main.log'].flatMap((name) =>
    damages.map(([what, content]) => [name, what, content] as const),
  ),
)('the hub starts although %s is %s', async (name, _what, content) => {
  expect(await startOver(inPlaceOf(name, content))).toEqual({ status: 'running', messages: [] })
})

// Windows can't move a folder in which a file is open.
test.skipIf(isWindows)(
  'a hub that loses its lock runs its stop steps, shows the lock dialog and exits',
  async () => {
    const hub = await startTestHub({ clock: hurriedClock(100) })
    const dialogsAtStop: unknown[] = []
    hub.hub.onStop(() => dialogsAtStop.push(...hub.shell.recorded('messageBox'), 'stopped'))
    // Without its folder the lock can't be taken again, whenever the renewal comes.
    const lockFolder = path.join(hub.hub.userDataDir, 'app-storage', 'appdata', '.lock')
    renameSync(lockFolder, `${lockFolder}-gone`)
    expect(await hub.shell.ended).toBe(1)
    expect(hub.shell.recorded('messageBox')).toMatchObject([
      { message: expect.stringContaining('LockError Kelvo Hub') },
    ])
    expect(dialogsAtStop).toEqual(['stopped'])
    await hub.stop()
  },
)

test('all data is kept in a folder named after the product', async () => {
  const env = { NIMBREL_DESKTOP_ENABLE_VERBOSE_LOGGING: '3' }
  const hub = await startTestHub({ platform: 'win32', env })
  const userData = path.join(hub.folder, 'Kelvo Hub')
  const logs = path.join(userData, 'log')
  expect(hub.shell.recorded('configure')).toEqual([
    {
      userData,
      logs,
      gpu: false,
      appId: 'tx-kelvo-hub',
      verbose: { level: 3, file: expect.stringMatching(/[\\/]log[\\/]memory_[\d_]+\.log$/) },
    },
  ])
  expect(hub.hub.userDataDir).toBe(userData)
  await hub.stop()
})

test("the event socket sends the backend's address as its origin", async () => {
  const hub = await startTestHub()
  expect(hub.shell.recorded('requestHeaders')).toEqual([
    [{ urlPrefix: 'ws://127.0.0.1:9/', set: { Origin: 'http://127.0.0.1:9' } }],
  ])
  await hub.stop()
})

test('a second start passes its command line to the running hub and ends without a dialog', async () => {
  const hub = await startTestHub()
  const heard: string[][] = []
  hub.hub.use(secondStarts).answer((args) => heard.push(args))
  const { error } = console
  const printed: unknown[] = []
  console.error = (text: unknown) => void printed.push(text)
  const second = memoryShell({ userData: hub.shell.paths.defaultUserData, args: ['hub', 'kelvo-hub://x'] })
  await expect(startHub({ shell: second, machine: hub.hub.machine })).rejects.toThrow('status 0')
  console.error = error
  expect(second.recorded('messageBox')).toEqual([])
  expect(heard).toEqual([['hub', 'kelvo-hub://x']])
  expect(printed).toEqual([expect.stringMatching(/^Another instance is of Kelvo Hub is running/)])
  await hub.stop()
})

test("the page logs into the hub's files, and each start keeps its console output", async () => {
  const hub = await startTestHub()
  const { send } = makeChannelSubscriber(hub.shell.connectPage(), LogChannels.entries)
  send({ level: 'error', scope: '[RENDERER] card', text: 'blank' })
  const log = path.join(hub.hub.userDataDir, 'log')
  await expect.poll(() => readdir(log)).toContain('renderer.log')
  await scopedLogSettled()
  expect(await readFile(path.join(log, 'renderer.log'), 'utf8')).toMatch(
    /\[error\] \[RENDERER\] card blank\n$/,
  )
  expect(await readdir(log)).toContainEqual(expect.stringMatching(/^main_\d{4}(_\d\d){5}_\d{3}0\.txt$/))
  await hub.stop()
})

test.each([
  ['--make-dir-writeable', 0, []],
  ['--make-dir-writeable=', 'running', []],
  ['--make-dir-writeable=LIST', 0, ['A,1', 'B']],
])('a start with the argument %s', async (arg, expected, folders) => {
  const list = path.join(folder, 'list')
  const names = ['A,1', 'B'].map((name) => path.join(folder, 'data', name))
  await writeFile(list, names.map(encodeURIComponent).join(','))
  const result = await startOver(() => {}, { args: [arg.replace('LIST', list)] })
  expect(result).toEqual({ status: expected, messages: [] })
  expect(await readdir(path.join(folder, 'data')).catch(() => [])).toEqual(folders)
})

test('an option of the Windows installer has no effect on other systems', async () => {
  const result = await startOver(() => {}, { platform: 'linux', args: ['--squirrel-uninstall'] })
  expect(result).toEqual({ status: 'running', messages: [] })
})

test.each([
  [new TypeError('broken'), 'UnexpectedError TypeError: broken'],
  [{ load: 1 }, 'UnexpectedError {"load":1}'],
  [undefined, 'UnexpectedError undefined'],
])('the dialog names an unexpected failure', async (failure, message) => {
  const { error } = console
  console.error = () => {}
  const shell = memoryShell({ userData: folder })
  const handler = MainApplicationErrorHandler.make(shell, 'Kelvo Hub')
  await expect(handler.killAppByUnexpectedError(failure)).rejects.toThrow('status 1')
  console.error = error
  expect(shell.recorded('messageBox')).toMatchObject([{ message: expect.stringContaining(message) }])
})

test('quitting runs each stop step once and in order, even if some fail or hang', async () => {
  const shell = memoryShell({ userData: folder })
  const gate = makeQuitGate(shell, hurriedClock(100))
  const steps: string[] = []
  gate.onStop(() => steps.push('log'), { isLast: true })
  gate.onStop(() => steps.push(`lock ${gate.isQuitting()}`))
  gate.onStop(() => {
    throw new Error('tray')
  })
  gate.onStop(() => new Promise(() => {}))
  gate.onStop(() => steps.push('removed'))()
  gate.onStop(() => steps.push('games'))
  expect(gate.isQuitting()).toBe(false)
  await Promise.all([gate.quit(), gate.quit()])
  expect(await shell.ended).toBe(0)
  expect(steps).toEqual(['lock true', 'games', 'log'])
})
