/** Builds the main process as it is shipped, copies it to a folder of its own and starts it. */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import { cp, mkdir, mkdtemp, readdir, realpath, rm, stat, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { afterAll, beforeAll, expect, test } from 'vitest'
import { build } from 'vite'

import { buildSettings } from '../../../shared/build-settings.ts'
import { isWindows } from '../../../test/test-platform.ts'
import { runBuiltHub } from '../../../test/tools/electron/run-built-hub.ts'

const root = path.resolve(import.meta.dirname, '../../..')
const NOWHERE = 'http://127.0.0.1:9'
let folder: string

beforeAll(async () => {
  folder = await mkdtemp(path.join(os.tmpdir(), 'hub-bundle-'))
  await build({
    configFile: path.join(root, 'vite.main.config.ts'),
    logLevel: 'warn',
    build: { outDir: path.join(folder, 'app/dist/main') },
  })
  await mkdir(path.join(folder, 'app/dist/page'))
  await writeFile(path.join(folder, 'app/dist/page/index.html'), 'the built page')
  await writeFile(path.join(folder, 'app/package.json'), '{"type":"module"}')
  await cp(path.join(root, 'images'), path.join(folder, 'app/images'), { recursive: true })
})
afterAll(() => rm(folder, { recursive: true, force: true }))

const run = (platform: string, userData = path.join(folder, platform, 'default')) =>
  runBuiltHub({
    appDir: path.join(folder, 'app'),
    platform,
    userData,
    // On macOS only an installed hub looks for updates.
    isPackaged: platform === 'darwin',
    buildVars: { SELF_UPDATE_URL: NOWHERE },
  })

const failedCheck = (message: string) => ({
  load: { sign: 'CheckUpdateNetworkError', data: { message: expect.stringContaining(message) } },
})

test.each([
  ['linux', { update: failedCheck('fetch failed'), vars: { SELF_UPDATE_URL: NOWHERE } }],
  [
    'darwin',
    {
      // The bundle contains the updater for macOS; only Electron's network is missing in this test.
      update: failedCheck('session.fromPartition'),
      trayImageBytes: expect.any(Number),
      // An installed hub takes no settings from the environment.
      vars: { SELF_UPDATE_URL: buildSettings.vars['SELF_UPDATE_URL'] },
    },
  ],
])('the built hub starts, answers its page and quits on %s', async (platform, expected) => {
  const seen = await run(platform)
  expect(seen).toMatchObject({
    page: 'the built page',
    workingFolder: await realpath(path.join(folder, platform)),
    policy: expect.stringContaining(`script-src 'self'`),
    ...expected,
  })
  const userData = path.join(folder, platform, 'Kelvo Hub')
  expect(await readdir(path.join(userData, 'app-storage/appdata/.lock'))).toEqual([])
  // On Windows, a user's folders are private anyway.
  if (!isWindows) expect((await stat(userData)).mode & 0o077).toBe(0)
})

/** Gives a Node process the `parentPort` that Electron's utility processes have. */
const PARENT_PORT = `
  const send = process.send.bind(process)
  const on = (_name, hear) => process.once('message', (data) => hear({ data }))
  process.parentPort = { postMessage: send, on }`

test('a script runs and exchanges messages as under Node', async () => {
  const source = `process.on('message', (number) => process.send(number + 1))`
  const script = fork(path.join(folder, 'app/dist/main/script-runner.cjs'), [source], {
    execArgv: ['--import', `data:text/javascript,${encodeURIComponent(PARENT_PORT)}`],
  })
  script.send(1)
  const [answer] = (await once(script, 'message')) as unknown[]
  expect(answer).toBe(2)
  script.kill()
})

test('a hub that cannot create its folder reports it and exits', async () => {
  const file = path.join(folder, 'app/package.json')
  await expect(run('linux', path.join(file, 'default'))).rejects.toMatchObject({
    code: 1,
    stdout: expect.stringContaining('UnexpectedError Error: ENOTDIR'),
  })
})
