/**
 * Smart builds and uploads in a complete hub. The maker's tool crashes once in every step, and the hub continues
 * afterwards.
 */
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterAll, beforeAll, expect, test } from 'vitest'

import { runningWork } from '../main/frame/window/window.ts'
import { eventually } from '../main/smart-build/testing/fixture.ts'
import { smartBuildManager } from '../main/smart-build/smart-build.ts'
import { isLeft, right } from '../shared/core/result.ts'
import { StateManagerChannels } from '../shared/frame/named-states.ts'
import { DEFAULT_APP_SETTING } from '../shared/frame/settings.ts'
import { SmartBuildChannels } from '../shared/installers/smart-build-channels.ts'
import { SmartBuildControlBindingChannels } from '../shared/installers/smart-build-stores.ts'
import { CommonUploadManagerChannels } from '../shared/installers/upload-channels.ts'
import type { UploadRequest } from '../shared/installers/upload-records.ts'
import { SessionManagerChannels } from '../shared/session/channels.ts'
import { SessionHelper } from '../shared/session/session.ts'
import { readAll } from '../studio/content/content.ts'
import { startStudio } from '../studio/studio.ts'
import type { SampleBuild, Studio } from '../studio/studio.ts'
import { startTestHub } from './harness/hub.ts'
import type { TestHub } from './harness/hub.ts'
import { startKillableHub } from './harness/killable-hub/killable-hub.ts'
import type { KillableHub } from './harness/killable-hub/killable-hub.ts'
import { makeFakeTool } from './tools/nimbrel-cli/place-nimbrel-cli.ts'
import type { FakeTool } from './tools/nimbrel-cli/place-nimbrel-cli.ts'

const id = 'control-1'
const ENCRYPTION_KEY = 'k3y-of-the-game'

let folder = ''
let studio: Studio
let tool: FakeTool
let hub: TestHub
let build: SampleBuild
const tokens: string[] = []

async function signIn(): Promise<void> {
  const session = SessionHelper.intoDestructured(studio.signIn())!
  tokens.push(session.access_token)
  await hub.page.ask(SessionManagerChannels.setSession, session)
}

beforeAll(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'smart-builds-'))
  studio = await startStudio()
  studio.world.member('Ada Brandt', 'admin')
  build = studio.world.game('Comet').version('1.0').build({ smart: true, files: 4, platform: 'macos' })
  tool = await makeFakeTool(path.join(folder, 'libs'))
  // Only on Windows and macOS can plain builds be uploaded.
  hub = await startTestHub({ platform: 'win32', buildVars: studio.hubVars, libsDir: tool.libsDir })
  await signIn()
})
afterAll(async () => {
  await hub.stop()
  await studio.stop()
  await rm(folder, { recursive: true, force: true, maxRetries: 5 })
})

const crashToolDuring = (command: string) => tool.order({ command, afterFiles: 1, end: 'killed' })
const binding = () => hub.page.ask(SmartBuildControlBindingChannels.getById, id)
const installDir = () => path.join(folder, 'games')

const job = () => ({
  controlId: id,
  gameId: build.content.gameId,
  gameVersionId: build.row.game_version_id,
  buildId: build.id,
  buildName: 'Comet',
  target: 'macos::arm64' as const,
  track: null,
})

const allJobsEnded = () => eventually(() => hub.hub.use(smartBuildManager).getRunningJobs()).toEqual([])

async function install(): Promise<void> {
  await hub.page.ask(SmartBuildChannels.addDownloadJob, { ...job(), installDir: installDir() })
  await allJobsEnded()
}

async function verify(): Promise<void> {
  await hub.page.ask(SmartBuildChannels.addVerifyJob, id)
  await allJobsEnded()
}

async function damagedFiles(): Promise<string[]> {
  const files = Object.entries(build.files).map(async ([file, content]) => {
    const bytes = await readFile(path.join(installDir(), file)).catch(() => null)
    return bytes?.equals(readAll(content)) ? [] : [file]
  })
  return (await Promise.all(files)).flat()
}

test('a build is installed after two crashes of its tool, a pause and a restart of the hub', async () => {
  await crashToolDuring('download')
  await install()
  expect(await binding()).toBeNull()
  await crashToolDuring('stage install')
  await install()
  expect(await binding()).toBeNull()

  const isAskedBeforeQuitting = () => hub.hub.use(runningWork).isAnyRunning()
  const progress = { current_byte: 1, total_byte: 4, current_files: 1, total_files: 4 }
  const pauseDuring = async (command: string, status: typeof SmartBuildChannels.stagingStatus) => {
    await tool.order({ command, afterFiles: 1, end: 'waits' })
    const installing = install()
    await hub.page.watch(status, id).until()
    expect(isAskedBeforeQuitting()).toBe(true)
    const controlBinding = (await binding())!
    await hub.page.ask(SmartBuildChannels.cancelProgress, { controlId: id, controlBinding, progress })
    await installing
    expect(isAskedBeforeQuitting()).toBe(false)
  }
  await pauseDuring('stage install', SmartBuildChannels.stagingStatus)
  await hub.page.ask(SmartBuildChannels.clearLocalCacheDirectory, null)
  await pauseDuring('download', SmartBuildChannels.downloadingStatus)
  await hub.restart()
  await signIn()
  expect(await binding()).toMatchObject({ paused: true, progress })

  const resumed = { ...job(), exactPathStaging: installDir(), progress }
  await hub.page.ask(SmartBuildChannels.addUpdateDownloadJob, resumed)
  await allJobsEnded()
  expect(await binding()).toMatchObject({ staged: true, paused: false })
  expect(await damagedFiles()).toEqual([])
  // Every later version of the hub looks for them under these names.
  const appData = path.join(hub.hub.userDataDir, 'app-storage', 'appdata')
  for (const name of ['smartbuild-nbctlmp', 'smartbuild-operation']) {
    for (const copy of [name, `${name}.bak`]) {
      expect(await readFile(path.join(appData, copy), 'utf8')).toContain(`"buildId": "${build.id}"`)
    }
  }
})

test('a damaged build is found and repaired, after a crash of the tool in each step', async () => {
  await writeFile(path.join(installDir(), build.content.entryPoint), 'damaged')
  await crashToolDuring('stage verify')
  await verify()
  expect(await binding()).toMatchObject({ broken: false })
  await crashToolDuring('stage repair')
  await verify()
  expect(await binding()).toMatchObject({ broken: true })
  await verify()
  expect(await binding()).toMatchObject({ broken: false })
  expect(await damagedFiles()).toEqual([])
})

test('the cache can be moved, and a purge reduces it to its limit', async () => {
  const picked = path.join(folder, 'cache')
  expect(await hub.page.ask(SmartBuildChannels.changeLocalCacheDirectory, picked)).toEqual(right(null))
  const size = () => hub.page.ask(SmartBuildChannels.getSizeLocalCacheDirectory, null)
  const fullSize = await size()
  const smartBuildSchedulePurgeManagement = {
    selectedOption: 'maximum-size',
    maximumSize: Math.floor(fullSize / 2),
    scheduleTime: { hour: '00', minute: '00', period: 'AM' },
  }
  await hub.page.ask(StateManagerChannels.savePersistentNamedStateAsync, {
    key: ['setting'],
    data: JSON.stringify({ ...DEFAULT_APP_SETTING, smartBuildSchedulePurgeManagement }),
  })
  const purge = async () => {
    await hub.hub.use(smartBuildManager).addPurgeJob()
    await allJobsEnded()
    return size()
  }
  await tool.order({ command: 'cache purge', end: 'killed' })
  expect(await purge()).toBe(fullSize)
  expect(await purge()).toBeLessThan(fullSize)
})

test('a build whose removal fails stays known until another attempt succeeds', async () => {
  const uninstall = () =>
    hub.page.ask(SmartBuildChannels.uninstall, { controlId: id, stageDir: installDir() })
  await tool.order({ command: 'stage uninstall', end: 'killed' })
  expect(await uninstall()).toMatchObject({ _tag: 'Left' })
  expect(await binding()).toMatchObject({ staged: false })
  expect(await uninstall()).toEqual(right(null))
  expect(await binding()).toBeNull()
  expect(await damagedFiles()).toHaveLength(4)
})

test.each([
  { command: 'download', found: { downloaded: false } },
  { command: 'stage install', found: { downloaded: true, staged: false } },
])('an install continues after the hub was killed during its "$command"', async ({ command, found }) => {
  const buildVars = { ...studio.hubVars, LIBS_DIR: tool.libsDir }
  const start = async () => {
    const started = await startKillableHub({
      folder: path.join(folder, 'killed', command),
      speed: 20,
      buildVars,
    })
    await started.page.ask(
      SessionManagerChannels.setSession,
      SessionHelper.intoDestructured(studio.signIn())!,
    )
    return started
  }
  const bindingIn = ({ page }: KillableHub) => page.ask(SmartBuildControlBindingChannels.getById, id)
  const first = await start()
  await tool.order({ command, afterFiles: 1, end: 'waits' })
  const progress = first.page.watch(
    command === 'download' ? SmartBuildChannels.downloadingStatus : SmartBuildChannels.stagingStatus,
    id,
  )
  await first.page.ask(SmartBuildChannels.addDownloadJob, { ...job(), installDir: installDir() })
  await progress.until()
  await first.kill()

  const second = await start()
  expect(await bindingIn(second)).toMatchObject(found)
  expect(await second.page.ask(SmartBuildChannels.isProcessRunning, null)).toBe(false)
  await second.page.ask(SmartBuildChannels.addUpdateDownloadJob, { ...job(), exactPathStaging: installDir() })
  await eventually(async () => (await bindingIn(second))?.staged).toBe(true)
  expect(await damagedFiles()).toEqual([])
  await second.quit()
})

async function startUpload(type: UploadRequest['type']) {
  const empty = studio.world
    .game('Comet')
    .version('2.0')
    .build({ empty: true, smart: type === 'smartbuild' })
  const param = {
    namespace: studio.signIn().namespace,
    gameId: empty.content.gameId,
    gameVersionId: empty.row.game_version_id,
    gameBuildId: empty.id,
    gameArchivePath: path.join(import.meta.dirname, 'tools', 'nimbrel-cli'),
    entryPointPath: 'nimbrel-cli.ts',
    encryptionKey: ENCRYPTION_KEY,
  }
  const started = await hub.page.ask(CommonUploadManagerChannels.upload, { type, param })
  if (isLeft(started)) throw new Error(started.left.load.sign)
  const end = hub.page.ask(CommonUploadManagerChannels.awaitOn, started.right)
  return {
    id: started.right,
    end,
    stateAtEnd: () => end.then(() => studio.world.contents.get(empty.id)!.state),
  }
}

test.each([
  { type: 'smartbuild' as const, command: 'upload' },
  { type: 'buildinfo' as const, command: 'upload-bearer' },
])(
  'a $type upload succeeds after a crash of the tool and after the member has signed in again',
  async ({ type, command }) => {
    await crashToolDuring(command)
    expect(await (await startUpload(type)).stateAtEnd()).toBe('UPLOADING')

    await tool.order({ command, afterFiles: 1, end: 'hangs' })
    const { id: uploadId, end } = await startUpload(type)
    const progress = () => hub.page.ask(CommonUploadManagerChannels.getProgress, uploadId)
    await eventually(progress).toMatchObject({ uploadedFile: 1 })
    await hub.page.ask(SessionManagerChannels.clearSession, null)
    expect(JSON.stringify(await end)).toContain('"canceled":true')

    await signIn()
    expect(await (await startUpload(type)).stateAtEnd()).toBe('AVAILABLE')
  },
)

test('no log contains a token or a key, and command lines contain them only where the tool needs them', async () => {
  const userData = hub.hub.userDataDir
  await hub.restart()
  const logs = await readdir(path.join(userData, 'log'))
  const texts = await Promise.all(logs.map((name) => readFile(path.join(userData, 'log', name), 'utf8')))
  expect(texts.join('\n')).toContain('Error CLI')
  const found = [...tokens, ENCRYPTION_KEY].filter((secret) => texts.some((text) => text.includes(secret)))
  expect(found).toEqual([])

  const runs = await tool.runs()
  const withoutNeed = runs.filter(
    (args) =>
      args.some((arg, at) => tokens.includes(arg) && args[at - 1] !== '--access-token') ||
      args.some((arg, at) => arg === ENCRYPTION_KEY && args[at - 1] !== '--encryption-key') ||
      (args[0] === 'game-binary' && args.some((arg) => [...tokens, ENCRYPTION_KEY].includes(arg))),
  )
  expect(withoutNeed).toEqual([])
  expect((await readdir(userData)).filter((name) => name.endsWith('.bearer'))).toEqual([])
})
