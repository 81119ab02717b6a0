import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { readFile, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import { SelfUpdaterChannels } from '../../../shared/frame/updater/channels.ts'
import { LatestManifestAvailable, LatestManifestCodec } from '../../../shared/frame/updater/manifest.ts'
import type { LatestManifest, LatestManifestDifference } from '../../../shared/frame/updater/manifest.ts'
import { offerUpdate } from '../../../studio/services/hub-updates.ts'
import { startStudio } from '../../../studio/studio.ts'
import type { Studio } from '../../../studio/studio.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub, TestHubOptions } from '../../../test/harness/hub.ts'
import { signInAs } from '../../../test/harness/sign-in-as.ts'
import { isWindows } from '../../../test/test-platform.ts'
import { recordedArguments, placeRecordingProgram } from '../../../test/tools/updater/recording-program.ts'
import { sessionManager } from '../session/session.ts'
import { runningWork, uiWrapper } from '../window/window.ts'
import { compareWithRunning } from './difference.ts'

const FEED = 'GET /updates/win32-x64/revamp/latest.json'
const INSTALLER = 'GET /updates/win32-x64/revamp/KelvoHub-*'

let studio: Studio
let hub: TestHub
beforeEach(async () => {
  studio = await startStudio()
  hub = await startTestHub({ platform: 'win32', studio: { buildVars: studio.hubVars } })
})
afterEach(async () => {
  await hub.stop()
  await studio.stop()
})

const inFolder = (name: string) => path.join(hub.hub.userDataDir, 'app-storage', 'selfUpdaterBin', name)
const state = () => hub.page.ask(SelfUpdaterChannels.getSelfUpdaterState, null)
const check = () => hub.page.ask(SelfUpdaterChannels.checkForUpdate, null)
const download = () => hub.page.ask(SelfUpdaterChannels.downloadUpdate, null)
const install = () => hub.page.ask(SelfUpdaterChannels.quitAndInstall, null)
const installerRequests = () => studio.requests.filter(({ path: asked }) => asked.includes('KelvoHub-'))

/** Offers a small program in place of the studio's installer, and puts it on disk as if it were already downloaded. */
async function offerOnDisk({
  isProgram = true,
  alg = 'sha512',
  ...changes
}: Partial<LatestManifest> & { alg?: string; isProgram?: boolean } = {}) {
  await rm(inFolder('installer.exe'), { force: true })
  if (isProgram) await placeRecordingProgram(inFolder('installer.exe'))
  else await writeFile(inFolder('installer.exe'), 'no program')
  const installer = await readFile(inFolder('installer.exe'))
  const manifest = {
    arch: 'x64',
    platform: 'win32',
    fileName: 'KelvoHub-2.0.0.exe',
    version: '2.0.0',
    checksum: { alg, hex: createHash(alg).update(installer).digest('hex') },
    ...changes,
  }
  studio.faults.next(FEED, { status: 200, body: manifest })
}

test('an update is found, downloaded and ready to install', async () => {
  offerUpdate(studio.world, '1.12.0')
  const states = hub.page.hear(SelfUpdaterChannels.onStateChange)
  const result = await check()
  expect(result).toMatchObject([
    { version: '1.12.0' },
    {
      currentVersion: '1.11.0',
      latestGreaterThanCurrent: true,
      differentLatestAvailable: true,
      differentBuildConfigurationNumber: true,
    },
  ])
  expect(await readFile(inFolder('latest.json'), 'utf8')).toContain('\n  "version": "1.12.0"')
  expect(await download()).toBeNull()
  expect(await state()).toEqual({ kind: 'UPDATE_DOWNLOADED', manifestResult: result })
  expect(states.all.map(({ kind }) => kind)).toEqual([
    'CHECKING_FOR_UPDATE',
    'IDLE',
    'DOWNLOADING_UPDATE',
    'UPDATE_DOWNLOADED',
  ])
  expect([await check(), await download()]).toEqual([null, null])
})

test.each([
  ['a feed without a manifest', { status: 404 }, [null], []],
  ['a manifest that is no JSON', { status: 200, body: '<html>' }, [null], []],
  ['a manifest without a checksum', { status: 200, body: { version: '2.0.0' } }, [null], []],
  ['a broken server', { status: 503 }, null, [['CheckUpdate5xxError', 503]]],
  ['a redirect to nowhere', { status: 304 }, null, [['CheckUpdateUnknownError', null]]],
  ['no connection', { drop: true }, null, [['CheckUpdateNetworkError', expect.anything()]]],
])('%s leaves the updater ready for the next check', async (_what, fault, manifestResult, errors) => {
  const heard = hub.page.hear(SelfUpdaterChannels.onError)
  studio.faults.next(FEED, fault)
  const answer = await check()
  expect(await state()).toEqual({ kind: 'IDLE', manifestResult })
  expect(heard.all.map(({ load }) => [load.sign, load.data])).toEqual(errors)
  expect(answer).toEqual(manifestResult ?? heard.all[0])
  expect(existsSync(inFolder('latest.json'))).toBe(false)
  expect(await download()).toBeNull()
  expect(await check()).toHaveLength(2)
})

test.each([
  ['a missing installer', { status: 404 }, 'DownloadUpdate4xxError'],
  ['a broken server', { status: 500 }, 'DownloadUpdate5xxError'],
  ['no connection', { drop: true }, 'DownloadUpdateNetworkError'],
  ['a connection that breaks', { cutAfterBytes: 70_000 }, 'DownloadUpdateStreamError'],
  ['a changed installer', { corrupt: true }, 'DownloadUpdateInvalidChecksum'],
])('%s ends the download, and the next one succeeds', async (_what, fault, sign) => {
  offerUpdate(studio.world, '1.12.0')
  const manifestResult = await check()
  const errors = hub.page.hear(SelfUpdaterChannels.onError)
  studio.faults.next(INSTALLER, fault)
  const failure = await download()
  expect(failure?.load.sign).toBe(sign)
  expect(errors.all).toEqual([failure])
  expect(await state()).toEqual({ kind: 'IDLE', manifestResult })
  expect(await download()).toBeNull()
  expect(await state()).toMatchObject({ kind: 'UPDATE_DOWNLOADED' })
})

test.each([
  ['an older version', { version: '1.10.0' }],
  ['an installer for macOS', { platform: 'darwin' }],
  ['an installer for "Linux"', { platform: 'Linux' }],
  ['an installer with a weak digest', { alg: 'md5' }],
  ['an invalid version', { version: 'newest' }],
])('%s is not accepted as an update', async (_what, changes) => {
  await offerOnDisk(changes)
  await check()
  expect([await download(), await state()]).toMatchObject([null, { kind: 'IDLE' }])
})

test.each(['windows', 'Win64', 'x64', ''])(
  'a feed that calls Windows "%s" offers its update',
  async (platform) => {
    await offerOnDisk({ platform })
    await check()
    await download()
    expect(await state()).toMatchObject({ kind: 'UPDATE_DOWNLOADED' })
  },
)

test('a cancelled download ends like one with an incomplete file', async () => {
  offerUpdate(studio.world, '1.12.0')
  await check()
  studio.faults.next(INSTALLER, { delayMs: 5000 })
  const downloading = download()
  await hub.page.hear(SelfUpdaterChannels.onStateChange).until()
  while (installerRequests().length === 0) await new Promise(setImmediate)
  expect(await download()).toBeNull()
  await hub.page.ask(SelfUpdaterChannels.cancelUpdate, null)
  expect((await downloading)?.load.sign).toBe('DownloadUpdateInvalidChecksum')
  expect(await state()).toMatchObject({ kind: 'IDLE', manifestResult: [{ version: '1.12.0' }, {}] })
})

describe('an installer that is already on disk', () => {
  beforeEach(async () => {
    await offerOnDisk()
    await check()
  })
  const programs = () => path.join(hub.folder, 'Local & more')
  const restartWithPrograms = async (
    offer: Parameters<typeof offerOnDisk>[0] = {},
    changes: TestHubOptions = {},
  ) => {
    const shell = path.join(programs(), 'cmd.exe')
    await placeRecordingProgram(shell)
    const PATH = '/bin:/usr/bin'
    await hub.restart({ env: { PATH, LOCALAPPDATA: programs(), ComSpec: shell }, ...changes })
    await offerOnDisk(offer)
    await check()
  }

  test('is not downloaded again, and is not run before the download step', async () => {
    expect(await install()).toBeNull()
    expect(await download()).toBeNull()
    expect(installerRequests()).toEqual([])
    expect(await state()).toMatchObject({ kind: 'UPDATE_DOWNLOADED' })
  })

  test('is started directly while the window is visible, and the hub ends', async () => {
    await restartWithPrograms()
    await download()
    const ended: string[] = []
    hub.hub.onStop(() => ended.push('a download'))
    hub.hub.onStop(() => ended.push('a game'), { endsGame: true })
    void install().catch(() => {})
    expect(await hub.shell.ended).toBe(0)
    expect(await recordedArguments(inFolder('installer.exe'))).toEqual([])
    expect(ended).toEqual(['a download'])
  })

  test('runs only after the member’s new tokens have arrived, so that they stay signed in', async () => {
    const answer = Promise.withResolvers<void>()
    const fetch = async (address: unknown, options?: RequestInit) => {
      if (String(address).endsWith('/oauth/token')) await answer.promise
      return globalThis.fetch(String(address), options)
    }
    await restartWithPrograms({}, { fetch })
    await download()
    const { displayName } = studio.world.member('Ada Brandt')
    await signInAs(displayName, hub.hub, studio)
    const session = hub.hub.use(sessionManager)
    const hold = vi.spyOn(session, 'holdRefresh')
    void session.refreshSession()
    void install().catch(() => {})
    await vi.waitFor(() => expect(hold).toHaveBeenCalled())
    const hasRun: boolean[] = []
    session.events.subscribe('sessionChange', () => hasRun.push(existsSync(inFolder('installer.exe.run'))))
    answer.resolve()
    expect(await hub.shell.ended).toBe(0)
    expect(hasRun).toEqual([false])
  })

  test('that has changed nothing is refused once, so that the member can use the hub', async () => {
    await restartWithPrograms()
    await download()
    void install().catch(() => {})
    await hub.shell.ended
    await restartWithPrograms()
    await download()
    expect((await install())?.load.sign).toBe('QuitAndUpdateError')
    void install().catch(() => {})
    expect(await hub.shell.ended).toBe(0)
  })

  test('waits for an upload unless the member lets it be cancelled', async () => {
    await restartWithPrograms()
    await download()
    hub.hub.use(runningWork).add(() => true, 'The upload will be cancelled.')
    const [cancel, quit] = [0, 1]
    hub.shell.answers.messageBox.push(cancel, quit)
    expect(await install()).toBeNull()
    expect(await state()).toMatchObject({ kind: 'UPDATE_DOWNLOADED' })
    void install().catch(() => {})
    expect(await hub.shell.ended).toBe(0)
  })

  const launcher = () => path.join(programs(), 'tx-kelvo-hub', 'Kelvo Hub.exe')
  const installHidden = async () => {
    await download()
    hub.hub.use(uiWrapper).window?.hide()
    void install().catch(() => {})
    expect(await hub.shell.ended).toBe(0)
  }

  test.runIf(isWindows)(
    'installs without a window while the hub’s own is hidden, and starts the new hub',
    async () => {
      await hub.restart({ env: { LOCALAPPDATA: programs() } })
      await placeRecordingProgram(launcher())
      await offerOnDisk()
      await check()
      await installHidden()
      expect(await recordedArguments(inFolder('installer.exe'))).toEqual(['--silent'])
      expect(await recordedArguments(launcher())).toEqual(['--silent'])
    },
  )

  test.skipIf(isWindows)(
    'runs from a script while the window is hidden, whatever the paths contain',
    async () => {
      await restartWithPrograms()
      await installHidden()
      const script = inFolder('silent-update.bat')
      expect(await recordedArguments(path.join(programs(), 'cmd.exe'))).toEqual([
        '/d',
        '/s',
        '/c',
        `""${script}" "${inFolder('installer.exe')}" "${launcher()}""`,
      ])
      const text = await readFile(script, 'utf8')
      expect(text).toContain('"%~1" --silent\r\n')
      expect(text).not.toContain(hub.folder)
    },
  )

  test('that has changed since its download does not run, and is downloaded again', async () => {
    await restartWithPrograms()
    await download()
    await writeFile(inFolder('installer.exe'), 'another program', { mode: 0o700 })
    expect((await install())?.load.sign).toBe('QuitAndUpdateError')
    expect(await state()).toMatchObject({ kind: 'IDLE', manifestResult: [{ version: '2.0.0' }, {}] })
    await download()
    expect(installerRequests()).toHaveLength(1)
  })

  test('that cannot be started leaves the hub running, and a double click tries only once', async () => {
    await restartWithPrograms({ isProgram: false })
    await download()
    const errors = hub.page.hear(SelfUpdaterChannels.onError)
    const [failure] = await Promise.all([install(), install()])
    expect(failure?.load).toMatchObject({
      sign: 'QuitAndUpdateError',
      data: { installerPath: inFolder('installer.exe'), exception: { code: expect.any(String) } },
    })
    expect(errors.all).toEqual([failure])
  })
})

test('a build without an update address reports that it has no updater', async () => {
  await hub.restart({ buildVars: { SELF_UPDATE_URL: '' } })
  const { checkSelfUpdater, fetchLatestManifest, cancelUpdate, relaunchApp } = SelfUpdaterChannels
  expect(await hub.page.ask(checkSelfUpdater, null)).toBe(false)
  const others: Promise<unknown>[] = [state(), check(), download(), install()]
  for (const name of [fetchLatestManifest, cancelUpdate, relaunchApp]) others.push(hub.page.ask(name, null))
  expect(await Promise.all(others)).toEqual(Array(7).fill(null))
})

test('the hub restarts when the page asks for it, unless the member wants it to finish its work', async () => {
  const ended: string[] = []
  hub.hub.onStop(() => ended.push('a download'))
  hub.hub.guardQuit(() => false)
  await hub.page.ask(SelfUpdaterChannels.relaunchApp, null)
  expect(hub.hub.isQuitting()).toBe(false)
  hub.hub.guardQuit(() => true)
  hub.page.ask(SelfUpdaterChannels.relaunchApp, null).catch(() => {})
  expect(await hub.shell.ended).toBe(0)
  expect(ended).toEqual(['a download'])
  expect(hub.shell.recorded('relaunch')).toHaveLength(1)
})

test('the latest manifest can be read without a check', async () => {
  const manifest = await hub.page.ask(SelfUpdaterChannels.fetchLatestManifest, null)
  expect(LatestManifestCodec.is(manifest)).toBe(true)
  expect(studio.requests.at(-1)?.headers['cache-control']).toBe('no-cache, no-store, max-age=0')
  expect(await state()).toEqual({ kind: 'IDLE', manifestResult: null })
})

const difference = (changes: Partial<LatestManifestDifference>): LatestManifestDifference => ({
  currentVersion: '1.11.0',
  latestGreaterThanCurrent: false,
  differentLatestAvailable: true,
  differentBuildConfigurationNumber: false,
  ...changes,
})

test.each([
  [undefined, { latestGreaterThanCurrent: true }, true],
  ['other', { differentBuildConfigurationNumber: true }, false],
  ['build_config_number', { differentBuildConfigurationNumber: true }, true],
  ['build_config_number', { latestGreaterThanCurrent: true }, true],
  ['build_config_number', {}, false],
])('in the mode %s a difference of %j is an update: %s', (mode, changes, isUpdate) => {
  const { modeFromString, updateIsAvailable } = LatestManifestAvailable
  expect(updateIsAvailable(modeFromString(mode), difference(changes))).toBe(isUpdate)
})

test('an empty build number counts as none', () => {
  const { appVars } = hub.hub
  const running = { ...appVars, vars: { ...appVars.vars, COMPLEX_LATEST_MANIFEST_BUILD_CONFIG: null } }
  const { info } = appVars.vars.COMPLEX_LATEST_MANIFEST_BUILD_CONFIG!.buildConfiguration!
  const offer = { version: '1.11.0', buildConfiguration: { info, number: '' } }
  expect(compareWithRunning(offer, running).differentBuildConfigurationNumber).toBe(false)
})

test.each([
  ['half a build configuration', { buildConfiguration: { number: '1' } }],
  ['no file name', { fileName: undefined }],
])('a manifest with %s is invalid', async (_what, changes) => {
  const manifest = (await hub.page.ask(SelfUpdaterChannels.fetchLatestManifest, null)) as LatestManifest
  expect(LatestManifestCodec.is({ ...manifest, ...changes })).toBe(false)
})
