/** Builds the main process as users get it, puts it into a folder of its own and starts it. */
import { execFile } from 'node:child_process'
import { cp, mkdir, mkdtemp, readdir, rm, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { promisify } from 'node:util'

import { afterAll, beforeAll, expect, test } from 'vitest'
import { build } from 'vite'

import { PATIENCE_MS } from '../../../test/patience.ts'

const root = path.resolve(import.meta.dirname, '../../..')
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

/** Resolves with what the hub has printed last, and rejects when it fails. */
async function run(platform: string, userData = path.join(folder, platform, 'default')): Promise<string> {
  const args = ['--import', path.join(root, 'test/tools/electron/register.ts')]
  const entry = path.join(folder, 'app/dist/main/entry-electron.js')
  const { stdout } = await promisify(execFile)(process.execPath, [...args, entry], {
    env: {
      PATH: process.env['PATH'],
      HOME: folder,
      STAND_IN_PLATFORM: platform,
      STAND_IN_USER_DATA: userData,
      HUB_BUILD_VARS: JSON.stringify({ SELF_UPDATE_URL: 'http://127.0.0.1:9' }),
    },
    timeout: PATIENCE_MS,
  })
  return stdout.trim().split('\n').at(-1)!
}

const failedCheck = (message: string) => ({
  load: { sign: 'CheckUpdateNetworkError', data: { message: expect.stringContaining(message) } },
})

test.each([
  ['linux', { update: failedCheck('fetch failed') }],
  // The platform's updater was found in the bundle, and only Electron's network is missing here.
  ['darwin', { update: failedCheck('session.fromPartition'), trayImageBytes: expect.any(Number) }],
])('the built hub starts, answers its page and quits on %s', async (platform, expected) => {
  const seen: unknown = JSON.parse(await run(platform))
  expect(seen).toMatchObject({ page: 'the built page', vars: { PRODUCT_NAME: 'Kelvo Hub' }, ...expected })
  const locks = path.join(folder, platform, 'Kelvo Hub/app-storage/appdata/.lock')
  expect(await readdir(locks)).toEqual([])
})

test('a hub that cannot make its folder says so instead of running on unseen', async () => {
  const file = path.join(folder, 'app/package.json')
  await expect(run('linux', path.join(file, 'default'))).rejects.toMatchObject({
    code: 1,
    stdout: expect.stringContaining('UnexpectedError Error: ENOTDIR'),
  })
})
