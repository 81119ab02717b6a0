import { mkdir, mkdtemp, readdir, readFile, rm, stat, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { isLeft, left, right } from '../../../shared/core/result.ts'
import { CommonUploadManagerChannels } from '../../../shared/installers/upload-channels.ts'
import type { UploadRequest } from '../../../shared/installers/upload-records.ts'
import { readAll } from '../../../studio/content/content.ts'
import { startStudio } from '../../../studio/studio.ts'
import type { Studio } from '../../../studio/studio.ts'
import { manualClock } from '../../../test/clock.ts'
import { makePageClient } from '../../../test/harness/page-client.ts'
import type { PageClient } from '../../../test/harness/page-client.ts'
import { makeFakeTool } from '../../../test/tools/nimbrel-cli/place-nimbrel-cli.ts'
import type { FakeTool } from '../../../test/tools/nimbrel-cli/place-nimbrel-cli.ts'
import { makeMainBridge } from '../../bridge/bridge.ts'
import { memoryShell } from '../../shell/memory/memory-shell.ts'
import { eventually } from '../fixture.ts'
import { LibsBindingsStore } from '../../frame/libs-bindings.ts'
import { removeBearerTokenFiles } from './bearer-file.ts'
import { makeCommonUploadManager } from './upload-manager.ts'
import type { CommonUploadManager } from './upload-manager.ts'
import { makeCommonUploadManagerMainIpc } from './uploads.ts'

const clock = manualClock()
let folder = ''
let studio: Studio
let tool: FakeTool
let manager: CommonUploadManager
let page: PageClient
let session: { access_token: string } | null

const userDataDir = () => path.join(folder, 'user')
const logDir = () => path.join(folder, 'log')

beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'uploads-'))
  studio = await startStudio()
  studio.world.member('Ada Brandt', 'admin')
  session = studio.signIn()
  tool = await makeFakeTool(path.join(folder, 'libs'))
  await mkdir(userDataDir())
  manager = makeCommonUploadManager({
    clock,
    userDataDir: userDataDir(),
    logDir: logDir(),
    apiParamUnauthorized: studio.apiParam(),
    libsBindingsStore: LibsBindingsStore.create({
      getLibsDirPath: () => tool.libsDir,
      platform: 'win32',
      arch: 'x64',
    }),
    asyncSessionGet: async () => session,
  })
  const shell = memoryShell({ userData: path.join(folder, 'shell') })
  const bridge = makeMainBridge(shell.channel)
  makeCommonUploadManagerMainIpc(bridge, manager)
  await shell.createWindow({ show: true, background: 'black' }).load()
  page = makePageClient(shell.connectPage())
})
afterEach(async () => {
  await manager.stop()
  await studio.stop()
  await rm(folder, { recursive: true, force: true, maxRetries: 5 })
})

async function write(file: string, content = file): Promise<void> {
  await mkdir(path.dirname(path.join(folder, file)), { recursive: true })
  await writeFile(path.join(folder, file), content)
}

async function prepare(type: UploadRequest['type']): Promise<UploadRequest> {
  await write('build/Comet.exe', 'the game')
  await write('build/Content/Ships.pak', 'the ships')
  const smart = type === 'smartbuild'
  const { row, content } = studio.world.game('Comet').version('1.0').build({ empty: true, smart })
  return {
    type,
    param: {
      namespace: studio.signIn().namespace,
      gameId: content.gameId,
      gameVersionId: row.game_version_id,
      gameBuildId: row.id,
      gameArchivePath: path.join(folder, 'build'),
      entryPointPath: 'Comet.exe',
      encryptionKey: 'k3y-of-the-game',
    },
  }
}

async function start(request: UploadRequest): Promise<string> {
  const started = await page.ask(CommonUploadManagerChannels.upload, request)
  if (isLeft(started)) throw new Error(JSON.stringify(started.left))
  return started.right
}

async function readLogs(): Promise<string> {
  const names = await readdir(logDir()).catch(() => [])
  return (await Promise.all(names.map((name) => readFile(path.join(logDir(), name), 'utf8')))).join('')
}

const leftFiles = () => readdir(userDataDir())

test.each(['smartbuild', 'buildinfo'] as const)(
  'a %s upload arrives whole and leaves no secret',
  async (type) => {
    const request = await prepare(type)
    const out = page.hear(CommonUploadManagerChannels.out)
    const err = page.hear(CommonUploadManagerChannels.err)
    const command = type === 'smartbuild' ? 'upload' : 'upload-bearer'
    const said = `${request.param.encryptionKey} ${session!.access_token}`
    await tool.order({ command, afterFiles: 1, print: said, printError: said, splits: true })
    const id = await start(request)
    const ended = await page.ask(CommonUploadManagerChannels.awaitOn, id)
    expect(ended).toEqual(right({ type, code: 0, canceled: false }))
    expect(await page.ask(CommonUploadManagerChannels.awaitOn, id)).toBeNull()

    const arrived = studio.world.contents.get(request.param.gameBuildId)!
    expect(arrived).toMatchObject({ state: 'AVAILABLE', entryPoint: 'Comet.exe' })
    const texts = arrived.files.map((file) => readAll(file.content).toString())
    expect(texts.toSorted()).toEqual(['the game', 'the ships'])

    await manager.stop()
    const logs = await readLogs()
    expect(logs).toContain('exit with code: 0')
    const heard = JSON.stringify([out.all, err.all])
    expect(out.all.length + err.all.length).toBeGreaterThan(1)
    for (const text of [logs, heard]) {
      expect(text).not.toContain(request.param.encryptionKey)
      expect(text).not.toContain(session!.access_token)
    }
    expect(await leftFiles()).toEqual([])
    expect((await tool.runs())[0]!.includes(session!.access_token)).toBe(type === 'smartbuild')
  },
)

test('the token of a plain upload lies in a file for the member alone, until the upload is cancelled', async () => {
  await tool.order({ command: 'upload-bearer', afterFiles: 1, end: 'hangs' })
  const id = await start(await prepare('buildinfo'))
  const [file] = await leftFiles()
  expect(file).toBe(`${id}.bearer`)
  expect((await stat(path.join(userDataDir(), file!))).mode & 0o777).toBe(0o600)
  expect(await readFile(path.join(userDataDir(), file!), 'utf8')).toBe(session!.access_token)
  await eventually(() => page.ask(CommonUploadManagerChannels.getProgress, id)).toMatchObject({
    uploadedFile: 1,
    totalFile: 2,
    totalBytes: 17,
  })

  const ended = page.ask(CommonUploadManagerChannels.awaitOn, id)
  await page.ask(CommonUploadManagerChannels.cancelUpload, id)
  expect(await ended).toEqual(right({ type: 'buildinfo', code: null, canceled: true }))
  await eventually(leftFiles).toEqual([])
})

test('a tool that dies is a failed upload; signing out cancels the others, even those that only begin', async () => {
  await tool.order({ command: 'upload', afterFiles: 1, end: 'killed' })
  const died = await start(await prepare('smartbuild'))
  const failure = { type: 'smartbuild', code: null, canceled: false }
  expect(await manager.awaitOn(died)).toEqual(left(failure))

  await tool.order({ command: 'upload', end: 'hangs' })
  await tool.order({ command: 'upload', end: 'hangs' })
  const running = await start(await prepare('smartbuild'))
  const request = await prepare('smartbuild')
  const ends: unknown[] = []
  manager.events.subscribe('end', ({ result }) => ends.push(result))
  expect(manager.getProgress(running)).toBeNull()
  const beginning = manager.upload(request)
  manager.cancelAll()
  await beginning
  const cancelled = left({ ...failure, canceled: true })
  await eventually(() => ends).toEqual([cancelled, cancelled])
})

test('an upload that cannot start says why and leaves nothing', async () => {
  const request = await prepare('buildinfo')
  const fail = async () => {
    const started = await page.ask(CommonUploadManagerChannels.upload, request)
    return isLeft(started) ? started.left.load.sign : null
  }
  await rm(path.join(tool.libsDir, 'nimbrel-cli'), { recursive: true })
  expect(await fail()).toBe('UnableToCallError')
  expect(await leftFiles()).toEqual([])
  expect(await readLogs()).toContain('UnableToCallError')
  await rm(userDataDir(), { recursive: true })
  expect(await fail()).toBe('BearerTokenFileInitFailedError')
  const logs = await readLogs()
  session = null
  expect(await fail()).toBe('InvalidSessionError')
  expect(await readLogs()).toBe(logs)
})

test('token files of a hub that was killed are removed, and no others', async () => {
  await writeFile(path.join(userDataDir(), '8c1f0a7b-e2d9-4d3f-8a6b-4f27c9e01a10.bearer'), 'token')
  await writeFile(path.join(userDataDir(), 'polar.bearer'), 'growl')
  await removeBearerTokenFiles(userDataDir())
  expect(await leftFiles()).toEqual(['polar.bearer'])
})

async function findHints(dirPath: string) {
  const query = await page.ask(CommonUploadManagerChannels.initiateQueryPlatformHint, { dirPath })
  return page.ask(CommonUploadManagerChannels.grabQueryPlatformHint, query)
}

test('the platforms of a folder are told by its programs, the nearest to its top first', async () => {
  await write('game/tools/setup.BAT')
  await write('game/tools/mac/Comet.App/Contents/inner.exe')
  await write('game/z.exe')
  await write('game/readme.txt')
  await symlink(path.join(folder, 'game/z.exe'), path.join(folder, 'game/a.exe'))
  const programs = ['z.exe', 'tools/setup.BAT']
  expect(await findHints(path.join(folder, 'game'))).toEqual(
    right({
      errors: [],
      hints: [
        { platform: 'windows', filePaths: programs },
        { platform: 'windows-server', filePaths: programs },
        { platform: 'macos', filePaths: ['tools/mac/Comet.App'] },
      ],
    }),
  )
  expect(await findHints(path.join(folder, 'game/tools/mac/Comet.App/Contents'))).toMatchObject(
    right({ hints: [{ platform: 'windows' }, { platform: 'windows-server' }] }),
  )
})

test('a hint query that fails, is cancelled or forgotten', async () => {
  const signOf = async (name: string) => {
    const found = await findHints(path.join(folder, name))
    return found && isLeft(found) ? found.left.load.sign : found
  }
  await write('game/readme.txt')
  expect(await signOf('nothing')).toBe('StatQueryFailed')
  expect(await signOf('game/readme.txt')).toBe('NotDirectory')
  expect(await signOf('game')).toEqual(right({ hints: [], errors: [] }))

  const { utils } = manager
  const cancelled = utils.initiateQueryPlatformHint({ dirPath: folder })
  utils.cancelQueryPlatformHint(cancelled)
  expect(await utils.grabQueryPlatformHint(cancelled)).toBeNull()
  const timers = clock.pending()
  const forgotten = utils.initiateQueryPlatformHint({ dirPath: path.join(folder, 'game') })
  await eventually(() => clock.pending()).toBe(timers + 1)
  await clock.advance(10_000)
  expect(await utils.grabQueryPlatformHint(forgotten)).toBeNull()
})

test.each([
  ['z.exe', true],
  ['Content', false],
  ['missing.exe', false],
  ['Missing.APP', true],
  ['../outside.exe', false],
])('the entry point %s exists: %s', async (entryPoint, exists) => {
  await write('game/z.exe')
  await write('game/Content/data')
  await write('outside.exe')
  const build = { gameArchivePath: path.join(folder, 'game'), entryPoint }
  expect(await page.ask(CommonUploadManagerChannels.isEntryPointExist, build)).toBe(exists)
})
