/*
 * Runs the real manager against a studio that plays the backend, with its files in a temporary
 * folder. Most requests take the way of the page: a page client in memory asks over the bridge,
 * and the tests check the answers, the messages and the files on disk. The folder and the studio
 * are new for each test, but several managers started in one test share them, which is how a test
 * plays a hub that starts again. Operations answer before their work is done, so the tests wait
 * for messages, for settled or for a polled value before they look at the outcome.
 */
import { mkdir, mkdtemp, readdir, readFile, rename, rm, stat, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { fetchBuildInfoManifest } from '../../../shared/api/build-info/operations.ts'
import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import type { Control } from '../../../shared/installers/control.ts'
import { DownloadManagerChannels } from '../../../shared/installers/download-manager-channels.ts'
import { deducePossibleActions } from '../../../shared/installers/download-rules.ts'
import { startStudio } from '../../../studio/studio.ts'
import type { SampleBuild, Studio } from '../../../studio/studio.ts'
import { makePageClient } from '../../../test/harness/page-client.ts'
import type { PageClient } from '../../../test/harness/page-client.ts'
import { placeDiffer } from '../../../test/tools/differ/place-differ.ts'
import { makeMainBridge } from '../../bridge/bridge.ts'
import { makeSpawner } from '../../processes/spawner.ts'
import { memoryShell } from '../../shell/memory/memory-shell.ts'
import { DownloadManagerPathsHelper } from '../stores/paths.ts'
import {
  getDifferPath,
  makeBlockFetcher,
  makeBuildInfoDifferBinding,
  makeChecksums,
  makeSpeedLimitState,
} from '../transfer/transfer.ts'
import { makeDownloadManagerMainIpc } from './download-manager.ts'
import { makeDownloadManager } from './manager.ts'
import type { DownloadManager } from './manager.ts'
import { makePublishers } from './publishers.ts'

/**
 * A wait of 1000 ms is over after 20 ms.
 */
const HASTE = 50
/** Real time that passes faster: installs wait for files and the network, which no clock of a test can move. */
const hastyClock: Clock = {
  // Only waits are shortened. Time stamps stay real, so the time measured across a wait is shorter
  // than the wait that was asked for.
  now: () => systemClock.now(),
  after: (ms, run) => systemClock.after(ms / HASTE, run),
}

/**
 * Made once and used by every manager of this file, also by two managers in the same test.
 * beforeEach does not renew it.
 */
const checksums = makeChecksums()
const blockFetcher = makeBlockFetcher()
let folder = ''
let studio: Studio
/**
 * Filled by startManager and by its spawner, emptied by afterEach.
 */
let stopSteps: (() => unknown)[] = []

// The differ is placed directly in the test's folder, because startManager gives that folder as
// the one for libraries.
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'manager-'))
  studio = await startStudio({ clock: systemClock })
  await placeDiffer(folder)
})
// The order matters. Work is stopped while the studio still answers, and the folder goes last,
// because work that still runs could write to it.
afterEach(async () => {
  // The list is taken over first, because a step may take itself off stopSteps while the loop
  // runs.
  const steps = stopSteps
  stopSteps = []
  // One step after the other, in the order they were added: a manager's installs are paused before
  // the next step waits for them to end.
  for (const step of steps) await step()
  await studio.stop()
  await rm(folder, { recursive: true, force: true, maxRetries: 5 })
})

/**
 * Each call reads what earlier managers of the same test left in the data folder. A second call
 * therefore acts as the next start of the hub, although the first manager still exists.
 */
async function startManager({ platform = 'linux' }: { platform?: NodePlatform } = {}) {
  const session = studio.signIn()
  const paths = DownloadManagerPathsHelper.make({
    getAppDataDir: () => path.join(folder, 'data'),
    getUserDataBuildDir: () => path.join(folder, 'builds'),
  })
  const made = await makeDownloadManager({
    paths,
    // Fails the test if the manager calls it.
    dropBindings: () => expect.unreachable(),
    clock: hastyClock,
    fetch: globalThis.fetch,
    platform,
    apiParamUnauthorized: { urls: studio.apiParam().urls },
    // The session is fixed when the manager starts, so it never changes during a test.
    asyncSessionGet: () => Promise.resolve(session),
    onUnauthorized: () => Promise.resolve(),
    blockFetcher,
    checksums,
    speedLimitState: makeSpeedLimitState(hastyClock),
    libsBindingsStore: {
      cloneDiffer: () => makeBuildInfoDifferBinding(getDifferPath({ getLibsDirPath: () => folder })),
    },
    log: { folder: path.join(folder, 'log'), clock: hastyClock, showSignedUrls: false },
    spawner: makeSpawner({
      platform,
      // Keeps the step for afterEach and returns the way to take it back, for a process that has
      // ended by itself.
      onStop(step) {
        stopSteps.push(step)
        // Filter makes a new array, so the loop in afterEach goes on undisturbed through the one
        // it has taken.
        return () => (stopSteps = stopSteps.filter((other) => other !== step))
      },
    }),
    isVerbose: true,
    bundleTools: {
      logDir: path.join(folder, 'log'),
      contentDeliveryUrl: 'https://cdn.example',
      // Gives back the content as JSON in place of a zip file, so that a test can parse what would
      // have been packed.
      zipFiles: (content) => Promise.resolve(JSON.stringify(content)),
      getTracert: (url) => Promise.resolve(`the way to ${url}`),
      getAllDiskUsage: () => Promise.resolve({}),
    },
  })
  if (isLeft(made)) throw new Error('The manager does not start')
  const manager = made.right
  stopSteps.push(
    () => manager.stopAllActivity(),
    () => settled(manager),
  )
  // From here on a page is connected to the manager through a shell in memory, so requests and
  // messages pass the same bridge and channels that the handlers and publishers are bound to.
  const shell = memoryShell({ userData: path.join(folder, 'user') })
  const bridge = makeMainBridge(shell.channel)
  bridge.declare(DownloadManagerChannels)
  makeDownloadManagerMainIpc(bridge, manager)
  makePublishers(bridge, manager, hastyClock)
  await shell.createWindow({ show: true, background: 'black' }).load()
  return { manager, page: makePageClient(shell.connectPage()) }
}

/**
 * An install may hold a lock of either kind, so both maps are counted. Ten seconds is the limit,
 * after which the test fails.
 */
const settled = (manager: DownloadManager) =>
  expect
    .poll(() => manager.installMap.mapLock.size + manager.installationPreparationMap.mapLock.size, {
      timeout: 10_000,
    })
    .toBe(0)

/**
 * Asks the studio for the manifest over the same operation that the shared code offers, so tests
 * work with a manifest that has been fetched and parsed. A refusal is thrown with its content, to
 * make it visible in the test's output.
 */
async function manifestOf(build: SampleBuild) {
  const { gameId, displayVersion } = build.content
  const request = {
    apiParam: studio.apiParam(),
    namespace: studio.signIn().namespace,
    appId: gameId,
    version: displayVersion,
  }
  const fetched = await fetchBuildInfoManifest(request)
  if (isLeft(fetched)) throw new Error(JSON.stringify(fetched.left))
  return fetched.right
}

const dependenciesOf = (build: SampleBuild) => ({
  namespace: studio.signIn().namespace,
  buildId: build.content.infoId,
})

/**
 * Unwraps an answer that must be a success. The thrown text holds the refusal, which a plain type
 * check would hide.
 */
const controlOf = (result: Result<unknown, Control>): Control => {
  if (isLeft(result)) throw new Error(`Refused: ${JSON.stringify(result.left)}`)
  return result.right
}

/**
 * Resolves when the finish message arrives. That says nothing about the locks, so tests call
 * settled before they ask for possible actions.
 */
async function install(page: PageClient, build: SampleBuild, controlId?: string): Promise<Control> {
  // Listens before it asks, as a small build could be finished before the answer to the request is
  // handled.
  const finished = page.hear(DownloadManagerChannels.installationFinish)
  const request = {
    ...(controlId && { controlId }),
    appDirectory: path.join(folder, 'builds', build.row.id),
    manifest: await manifestOf(build),
    additionalData: { action: 'install' },
    runtimeDependencies: dependenciesOf(build),
  }
  const control = controlOf(await page.ask(DownloadManagerChannels.install, request))
  // The id is compared because it is only known from the answer if the caller has not given one.
  await finished.until((id) => id === control.controlId)
  finished.stop()
  return control
}

/**
 * Applies the shared rules to the state tree that the page gets, so a wrong lock, status or record
 * shows up as a wrong list of actions.
 */
const actionsOn = async (page: PageClient, { controlId }: Control) =>
  deducePossibleActions(await page.ask(DownloadManagerChannels.getDownloadStateTree, controlId))

/**
 * The options come last, so a test can also replace the platform.
 */
const comet = (options = {}) => studio.world.game('Comet').build({ platform: 'linux', ...options })

test('a build is installed, damaged, verified, repaired and uninstalled, and the own files stay', async () => {
  const { manager, page } = await startManager()
  const build = comet({ files: { 'game.exe': 'the game', 'data/big.pak': 300_000 } })
  const control = await install(page, build)
  await settled(manager)
  expect(await actionsOn(page, control)).toEqual(['play', 'update', 'verify', 'uninstall'])
  expect(await page.ask(DownloadManagerChannels.getWrittenLocalData, control.controlId)).toMatchObject({
    status: 'installed',
  })

  const runtimeDependencies = dependenciesOf(build)
  const manifest = await manifestOf(build)
  const again = { ...control, manifest, runtimeDependencies }
  // A healthy, installed build can neither be installed again nor repaired.
  expect(isLeft(await page.ask(DownloadManagerChannels.install, again))).toBe(true)
  expect(isLeft(await page.ask(DownloadManagerChannels.repair, again))).toBe(true)

  const big = path.join(control.appDirectory, 'data/big.pak')
  const content = await readFile(big)
  // Replaces the first byte and keeps the length, so a comparison of sizes would not notice the
  // damage.
  await writeFile(big, Buffer.concat([Buffer.from('!'), content.subarray(1)]))
  // A file that the manifest does not know. It has to survive the repair and the uninstallation.
  await writeFile(path.join(control.appDirectory, 'data/my.save'), 'level 9')
  const checked = page.watch(DownloadManagerChannels.verificationStatus, control.controlId)
  controlOf(await page.ask(DownloadManagerChannels.verify, { controlId: control.controlId, manifest }))
  await checked.until(({ checked: units, total }) => total === 4 && units >= total)
  // Polled, because the status may turn to broken only after the last update of the verification.
  // Play and update are gone while files are damaged.
  await expect.poll(() => actionsOn(page, control)).toEqual(['repair', 'verify', 'uninstall'])

  // Starts to listen after the install, so it would only catch messages of the repair. The list
  // must stay empty, as a repair does not count as a finished installation.
  const finishes = page.hear(DownloadManagerChannels.installationFinish)
  controlOf(await page.ask(DownloadManagerChannels.repair, again))
  await settled(manager)
  expect(await actionsOn(page, control)).toContain('play')
  expect((await readFile(big)).equals(content)).toBe(true)
  expect(finishes.all).toEqual([])

  const gone = page.hear(DownloadManagerChannels.uninstallationFinish)
  controlOf(await page.ask(DownloadManagerChannels.uninstall, { controlId: control.controlId }))
  await gone.until()
  // The answer and the message may both come before the control is removed, hence the poll.
  await expect.poll(() => manager.getControl(control.controlId)).toBeNull()
  // Both files of the build are gone. The data folder stays because the member's file is in it.
  expect(await readdir(control.appDirectory, { recursive: true })).toEqual(['data', 'data/my.save'])
})

test('a paused install tells of no end, and the next hub takes it up again', async () => {
  const build = comet({ files: { 'game.exe': 'the game', 'data/big.pak': 3_000_000 } })
  // Storage downloads break off after 1000 bytes, so the file of 3,000,000 bytes cannot be
  // complete before the test pauses the install.
  const stopFault = studio.faults.every('GET /storage/*', { cutAfterBytes: 1000 })
  const first = await startManager()
  const finishes = first.page.hear(DownloadManagerChannels.installationFinish)
  // With an id of its own, the status can be watched before the install is asked for.
  const request = {
    controlId: 'comet',
    appDirectory: path.join(folder, 'builds', 'comet'),
    manifest: await manifestOf(build),
    runtimeDependencies: dependenciesOf(build),
  }
  const status = first.page.watch(DownloadManagerChannels.installationStatus, 'comet')
  const control = controlOf(await first.page.ask(DownloadManagerChannels.install, request))
  // Waits for the first written bytes, so that the pause meets an install with progress to keep.
  await status.until(({ summary }) => (summary?.data.written ?? 0) > 0)
  expect(await actionsOn(first.page, control)).toEqual(['pauseInstall'])
  // A new limit pauses the running installs, and here that is the only reason to set one.
  await first.page.ask(DownloadManagerChannels.setSpeedLimit, 0)
  await settled(first.manager)
  expect(await actionsOn(first.page, control)).toEqual(['resumeInstall', 'uninstall'])
  expect(finishes.all).toEqual([])
  // With nothing running, there is nothing to pause and the request is refused.
  expect(isLeft(await first.page.ask(DownloadManagerChannels.pauseInstallation, control))).toBe(true)

  // Downloads have to work again before the second manager resumes.
  stopFault()
  const { manager, page } = await startManager()
  expect(await actionsOn(page, control)).toEqual(['resumeInstall', 'uninstall'])
  const finished = page.hear(DownloadManagerChannels.installationFinish)
  const { runtimeDependencies } = request
  // Names neither folder nor manifest, so the manager has to find both in what the first one left
  // on disk.
  controlOf(
    await page.ask(DownloadManagerChannels.resumeInstallation, { controlId: 'comet', runtimeDependencies }),
  )
  expect(await finished.until()).toBe('comet')
  await settled(manager)
  expect((await stat(path.join(control.appDirectory, 'data/big.pak'))).size).toBe(3_000_000)
})

test('refusals say why, and a refused install leaves no lock and no control', async () => {
  const { manager, page } = await startManager()
  const build = comet()
  const request = { appDirectory: path.join(folder, 'x'), runtimeDependencies: dependenciesOf(build) }
  // A manifest without the needed fields is answered with a Left that the page can show.
  const invalid = await page.ask(DownloadManagerChannels.install, { ...request, manifest: {} })
  expect(invalid).toMatchObject({ left: { load: { sign: 'DMInstallManifestInvalid' } } })

  const manifest = await manifestOf(build)
  // This manifest has the right shape, but its file lists no blocks. The request rejects here and
  // does not answer with a Left.
  const old = { ...manifest, files: [{ path: 'a', uuid: 'a', filesize: 1, checksum: '', blocks: [] }] }
  const unsupported = page.ask(DownloadManagerChannels.install, { ...request, controlId: 'a', manifest: old })
  await expect(unsupported).rejects.toThrow('unsupported')
  // Would time out if the thrown error had left a lock behind.
  await settled(manager)
  expect(manager.getControl('a')).toBeNull()

  const control = await install(page, build)
  await settled(manager)
  const update = { ...control, manifest, runtimeDependencies: dependenciesOf(build) }
  // The empty diff does not fit the type, so the cast is needed to send it at all.
  const wrongDiff = { t: 'WITHDIFFCACHE', diff: {} as never } as const
  expect(await page.ask(DownloadManagerChannels.update, { ...update, installMode: wrongDiff })).toMatchObject(
    {
      left: { load: { sign: 'DiffCacheInvalid' } },
    },
  )
  // This refusal is plain text and not an error record, unlike the ones above.
  expect(await page.ask(DownloadManagerChannels.uninstall, { controlId: 'nobody' })).toMatchObject({
    left: 'Skip uninstall controlId: nobody, ControlRule.canUninstall: null',
  })
})

test('DLC goes without its parent, and the parent takes its DLC along', async () => {
  const { manager, page } = await startManager({ platform: 'darwin' })
  const control = await install(page, comet({ files: { 'game.exe': 'the game' } }))
  await settled(manager)
  const dlc = comet({ files: { 'dlc/level.pak': 'a level' } })
  // Names the parent and no folder. The files below show that the DLC lands in the folder of its
  // game.
  const installDLC = async () => {
    const child = controlOf(
      await manager.installDLC({
        parentControlId: control.controlId,
        manifest: await manifestOf(dlc),
        runtimeDependencies: dependenciesOf(dlc),
      }),
    )
    await settled(manager)
    return child
  }
  const child = await installDLC()
  // A folder that does not exist counts as empty, so the checks compare lists and do not fail on
  // the reading.
  const files = () => readdir(control.appDirectory).catch(() => [])
  expect(await files()).toContain('dlc')
  await manager.uninstall({ controlId: child.controlId })
  await expect.poll(() => manager.getControl(child.controlId)).toBeNull()
  expect(await files()).toContain('game.exe')
  expect(await files()).not.toContain('dlc')

  await installDLC()
  // Removes the records of the game and its DLC but keeps the files of both, so the map ends up
  // empty while the folder stays filled.
  await manager.uninstall({ controlId: control.controlId, isKeepBuildBinary: true })
  await expect.poll(() => manager.controls.size).toBe(0)
  expect(await files()).toEqual(expect.arrayContaining(['dlc', 'game.exe']))
})

test('a game plays twice, its first session can be ended, and a missing program marks the build broken', async () => {
  const { manager, page } = await startManager()
  const build = comet({ playable: true, files: { 'data.pak': 'data' } })
  const control = await install(page, build)
  await settled(manager)
  const { controlId } = control
  const play = { controlId, entryPoint: build.content.entryPoint, envVars: { PATH: process.env['PATH']! } }
  const log = page.watch(DownloadManagerChannels.subprocessLog, controlId)
  const ends = page.hear(DownloadManagerChannels.executeFinish)

  // The argument keeps this session open, so that the second one can start and end beside it.
  const first = await page.ask(DownloadManagerChannels.execute, { ...play, launchArguments: ['--stay'] })
  expect(first).toMatchObject({ right: { pid: expect.any(Number) } })
  // The program prints its arguments, so this line proves that it is really running before the
  // actions are checked.
  await log.until((entry) => entry.type === 'out' && entry.payload.includes('argument: --stay'))
  // A running game blocks update, verify and uninstall, but not another session.
  expect(await actionsOn(page, control)).toEqual(['play'])
  await page.ask(DownloadManagerChannels.execute, { ...play, launchArguments: [] })
  await ends.until()
  // The second session has ended by itself. The first still runs, so the build still counts as
  // running.
  expect(await page.ask(DownloadManagerChannels.isBuildRunning, null)).toBe(true)

  await page.ask(DownloadManagerChannels.abortExecution, { controlId })
  await expect.poll(() => ends.all.map(({ id }) => id)).toEqual([controlId, controlId, controlId])
  expect(await page.ask(DownloadManagerChannels.isBuildRunning, null)).toBe(false)

  // The program is not in the folder, so the start fails with missingFile. The build is then
  // marked as broken, which is why repair is offered.
  const missing = { ...play, entryPoint: 'gone.exe', launchArguments: [] }
  expect(await page.ask(DownloadManagerChannels.execute, missing)).toMatchObject({
    left: { load: { sign: 'SpawnerError', data: { type: 'missingFile' } } },
  })
  expect(await actionsOn(page, control)).toContain('repair')
})

test('a folder that is renamed keeps its build, and only links are removed as links', async () => {
  const { manager, page } = await startManager()
  const control = await install(page, comet())
  await settled(manager)
  const name = path.join(folder, 'builds', 'renamed')
  await page.ask(DownloadManagerChannels.renameFolder, { controlId: control.controlId, name })
  expect(manager.getControl(control.controlId)?.appDirectory).toBe(name)
  expect(await actionsOn(page, control)).toContain('play')
  // A further manager only knows what is on disk, so this shows that the new folder was saved and
  // not just kept in memory.
  expect(await actionsOn((await startManager()).page, control)).toContain('play')

  // As if the hub had ended between the renaming and the next save.
  const records = path.join(folder, 'data/download-manager/dbcontrol.json')
  const moved = path.join(folder, 'builds', 'moved')
  // The record still names the old folder and notes the new one in renamedTo, while the folder
  // itself has already moved.
  const noted = { ...control, appDirectory: name, renamedTo: moved }
  await writeFile(records, JSON.stringify({ map: { [control.controlId]: noted } }))
  await rename(name, moved)
  const next = await startManager()
  // The start has taken the noted folder as the real one and dropped the note.
  expect(next.manager.getControl(control.controlId)).toEqual({ ...control, appDirectory: moved })
  expect(await actionsOn(next.page, control)).toContain('play')
  // Moved back, because the first manager still expects the build under this name.
  await rename(moved, name)

  // The links folder does not exist yet, so this also covers the creation of the parent folder.
  const linkPath = path.join(folder, 'links', 'game')
  await page.ask(DownloadManagerChannels.createLinkDirectory, { appDirectory: name, linkPath })
  expect(await readdir(linkPath)).toEqual(await readdir(name))
  await page.ask(DownloadManagerChannels.removeLinkDirectory, { linkPath })
  expect(await readdir(path.dirname(linkPath))).toEqual([])
  // Here the path is the build's real folder. It must be refused, and its content must still be
  // there afterwards.
  expect(await page.ask(DownloadManagerChannels.removeLinkDirectory, { linkPath: name })).toMatchObject({
    left: { load: { sign: 'Directory' } },
  })
  expect(await readdir(name)).not.toEqual([])
})

test('a support bundle lists the build and says nothing of the machine unless it is asked to', async () => {
  const { manager, page } = await startManager()
  const control = await install(page, comet({ files: { 'game.exe': 'the game' } }))
  await settled(manager)
  // A folder and a link that are named like programs. The list below has room for one .exe, the
  // game's own, so neither of them may be packed.
  await mkdir(path.join(control.appDirectory, 'folder.exe'))
  await symlink('/', path.join(control.appDirectory, 'root.exe'))
  const bundle = JSON.parse(
    await page.ask(DownloadManagerChannels.zipAppData, { controlId: control.controlId, outputName: 'help' }),
  ) as { filePaths: string[]; additionalData: string; tracert: string }
  expect(bundle.filePaths.map((file) => path.extname(file)).toSorted()).toEqual([
    '.datasource',
    '.exe',
    '.manifest',
    '.progress',
  ])
  // The request does not ask for facts about the machine, so the bundle must hold none.
  expect(JSON.parse(bundle.additionalData)).toMatchObject({ additionalData: '', osInfo: {} })
  expect(bundle.tracert).toBe('the way to https://cdn.example')
})
