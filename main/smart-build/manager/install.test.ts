import { existsSync } from 'node:fs'
import { readFile, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { DEFAULT_APP_SETTING } from '../../../shared/frame/settings.ts'
import { SmartBuildChannels } from '../../../shared/installers/smart-build-channels.ts'
import type { AddUpdateDownloadJob } from '../../../shared/installers/smart-build-channels.ts'
import type { ToolOrder } from '../../../test/tools/orders.ts'
import { filesIn } from '../../../test/files-in.ts'
import { isWindows } from '../../../test/test-platform.ts'
import { isRunning } from '../../processes/process-facts.ts'
import { eventually, makeSmartBuildFixture } from '../testing/fixture.ts'
import type { SmartBuildFixture } from '../testing/fixture.ts'

const id = 'control-1'
const FINISHED = '{"current":3,"total":3,"status":"stage_finish"}\n'
const DISK_IS_FULL = 'There is not enough space on the disk'

let fixture: SmartBuildFixture
beforeEach(async () => {
  fixture = await makeSmartBuildFixture()
})
afterEach(() => fixture.close())

const add = (build = fixture.makeBuild()) => {
  const job = fixture.jobOf(build, id)
  fixture.manager.addDownloadJob(job)
  return job
}
const commandsRun = async () => (await fixture.tool.runs()).map((args) => args.slice(1, 3).join(' '))
const statuses = () => fixture.operations.getAll().map(({ status }) => status)
const whileState = (state: object) =>
  eventually(() => fixture.manager.makeDownloadState(id)).toMatchObject(state)

test('a build is downloaded, staged and announced once, completely and with its progress', async () => {
  const { page } = fixture
  const installed = page.hear(SmartBuildChannels.installationFinish)
  const idle = page.hear(SmartBuildChannels.processFinish)
  const downloading = page.watch(SmartBuildChannels.downloadingStatus, id)
  const staging = page.watch(SmartBuildChannels.stagingStatus, id)
  const databaseJobs: unknown[] = []
  fixture.manager.state.events.subscribe('staging', ({ progress }) => {
    if (progress.status === 'remaining-db-job') databaseJobs.push(progress.remaining_db_job)
  })
  await fixture.tool.order({ command: 'download', splits: true })
  const build = fixture.makeBuild()
  const installDir = await fixture.install(build, id)

  expect(await fixture.differences(build, installDir)).toEqual([])
  expect(installed.all).toEqual([id])
  expect(idle.all).toEqual(['finishQueue'])
  expect(downloading.all.at(-1)).toMatchObject({ current: 3, total: 3, status: 'downloading cache' })
  expect(staging.all.length).toBeGreaterThan(0)
  expect(databaseJobs).toEqual([3, 2, 1])
  expect(fixture.bindings.getById(id)).toMatchObject({ downloaded: true, staged: true, progress: null })
  expect(statuses()).toEqual(['BUILD COMPLETE'])
})

test('between its steps, an install never looks like an interrupted one', async () => {
  await fixture.tool.order({ command: 'stage install', end: 23 })
  add()
  const seen = new Set<string>()
  while (fixture.manager.getRunningJobs().length > 0) {
    const { downloading, staging } = fixture.manager.makeDownloadState(id)
    const isComplete = fixture.bindings.getById(id)?.staged
    seen.add(isComplete ? 'complete' : downloading || staging ? 'busy' : 'cut off')
    await new Promise((resolve) => setImmediate(resolve))
  }
  expect([...seen]).toEqual(['busy', 'complete'])
})

const asked = { job: 'Download', code: '9', text: 'Error CLI' }
test.each<{ what: string; orders: ToolOrder[]; errors: object[]; isInstalled?: boolean; status: string }>([
  {
    what: 'a download that fails is forgotten',
    orders: [{ command: 'download', afterFiles: 1, end: 9 }],
    errors: [asked],
    status: 'FAILED TO DOWNLOAD',
  },
  {
    what: 'a download that was killed is an error',
    orders: [{ command: 'download', afterFiles: 1, end: 'killed' }],
    errors: [{ ...asked, code: isWindows ? '1' : '106' }],
    status: 'FAILED TO DOWNLOAD',
  },
  {
    what: 'a full disk has an error of its own',
    orders: [{ command: 'download', afterFiles: 1, end: 1, print: `Error: ${DISK_IS_FULL}.` }],
    errors: [{ job: 'Download', code: '101', text: 'Insufficient space' }],
    status: 'FAILED TO DOWNLOAD',
  },
  {
    what: 'a rejected session is renewed',
    orders: [
      { command: 'download', end: 3 },
      { command: 'stage install', end: 3 },
    ],
    errors: [{ job: 'Download', code: '3', text: 'Error CLI' }],
    isInstalled: true,
    status: 'BUILD COMPLETE',
  },
  {
    what: 'code 21 is a success of the staging',
    orders: [{ command: 'stage install', afterFiles: 3, end: 21 }],
    errors: [],
    isInstalled: true,
    status: 'BUILD COMPLETE',
  },
  {
    what: 'an announced build stays installed, whatever the exit code of the tool',
    orders: [{ command: 'stage install', print: FINISHED, end: 9 }],
    errors: [],
    isInstalled: true,
    status: 'BUILD COMPLETE',
  },
  {
    what: 'a path that is too long has an error of its own',
    orders: [{ command: 'stage install', end: 5 }],
    errors: [{ job: 'Staging', code: '5', text: 'Error, pathname exceed 260 char' }],
    status: 'FAILED TO STAGING',
  },
  {
    what: 'the disk can also fill up while a build is staged',
    orders: [{ command: 'stage install', afterFiles: 1, end: 1, print: DISK_IS_FULL }],
    errors: [{ job: 'Staging', code: '101', text: 'Insufficient space' }],
    status: 'FAILED TO STAGING',
  },
  {
    what: 'a staging that was killed is an error',
    orders: [{ command: 'stage install', afterFiles: 1, end: 'killed' }],
    errors: [{ job: 'Staging', code: isWindows ? '1' : '106', text: 'Error CLI' }],
    status: 'FAILED TO STAGING',
  },
])('$what', async ({ orders, errors, isInstalled = false, status }) => {
  const heard = fixture.page.watch(SmartBuildChannels.errorStatus, id)
  for (const order of orders) await fixture.tool.order(order)
  const { installDir } = add()
  await fixture.idle()
  expect(heard.all).toEqual(errors)
  if (!isInstalled) expect(await filesIn(installDir)).toEqual([])
  expect(fixture.bindings.getById(id)?.staged ?? false).toBe(isInstalled)
  expect(fixture.world.forgotten).toEqual(isInstalled ? [] : [id])
  expect(statuses().at(-1)).toBe(status)
  expect(fixture.manager.isProcessRunning()).toBe(false)
})

test('files that cannot be removed after a failed staging stay known, and can be removed later', async () => {
  const { bindings, manager, tool, world } = fixture
  await tool.order({ command: 'stage install', afterFiles: 1, end: 9 })
  await tool.order({ command: 'stage uninstall', end: 7 })
  const { installDir } = add()
  await fixture.idle()
  expect(bindings.getAll()).toMatchObject([{ id, downloaded: false, staged: false }])
  expect([world.held, world.forgotten]).toEqual([[id], []])
  await manager.cancelProgress({ controlId: id, controlBinding: bindings.getById(id)!, progress: null })
  expect([bindings.getAll(), await filesIn(installDir)]).toEqual([[], []])
})

test('a download that is resumed after an interrupted staging, and then fails, leaves no files', async () => {
  const { bindings, tool } = fixture
  await tool.order({ command: 'stage install', afterFiles: 1, end: 'waits' })
  const { installDir, ...job } = add()
  await eventually(() => existsSync(path.join(installDir, '.stage.json'))).toBe(true)
  await fixture.restart()
  expect(bindings.getById(id)).toMatchObject({ staged: false })
  await tool.order({ command: 'download', end: 9 })
  await fixture.manager.addUpdateDownloadJob({ ...job, exactPathStaging: installDir })
  await fixture.idle()
  expect([bindings.getAll(), await filesIn(installDir)]).toEqual([[], []])
})

test('each run of the tool starts with a session that was just renewed', async () => {
  const { page, world } = fixture
  const errors = page.watch(SmartBuildChannels.errorStatus, id)
  // Each token is valid for only one run of the tool.
  world.onRenewal = () => void (world.badToken = null)
  fixture.bindings.events.subscribe('change', ({ downloaded }) => {
    if (downloaded) world.badToken = 'expired'
  })
  world.badToken = 'expired'
  await fixture.install(fixture.makeBuild(), id)
  const tokens = (await fixture.tool.runs()).map((args) => args[args.indexOf('--access-token') + 1])
  expect([tokens.length, tokens.includes('expired'), errors.all]).toEqual([2, false, []])
})

test('a session that is rejected repeatedly is renewed after a pause, until the member cancels', async () => {
  for (let time = 0; time < 4; time++) await fixture.tool.order({ command: 'download', end: 3 })
  add()
  const runsOf = (count: number) =>
    eventually(() => fixture.clock.advance(0).then(commandsRun)).toHaveLength(count)
  await runsOf(2)
  await eventually(() => fixture.clock.pending()).toBe(1)
  await fixture.clock.advance(8000)
  await runsOf(3)
  await eventually(() => fixture.clock.pending()).toBe(1)
  await fixture.manager.cancelProgress({
    controlId: id,
    controlBinding: fixture.bindings.getById(id)!,
    progress: null,
  })
  await fixture.idle()
  expect(await commandsRun()).toHaveLength(3)
  expect(fixture.bindings.getAll()).toEqual([])
})

test('an unusable cache is downloaded again, at most twice for each control', async () => {
  const errors = fixture.page.watch(SmartBuildChannels.errorStatus, id)
  for (let time = 0; time < 4; time++) await fixture.tool.order({ command: 'stage install', end: 23 })
  add()
  await fixture.idle()
  const once = ['download --base-url', 'stage install']
  expect(await commandsRun()).toEqual([...once, ...once, ...once])
  expect(errors.all).toEqual([{ job: 'Staging', code: '23', text: 'Error CLI' }])
  add()
  await fixture.idle()
  expect(await commandsRun()).toHaveLength(8)
  expect(fixture.bindings.getAll()).toEqual([])
})

test.skipIf(isWindows).each([
  { platform: 'linux', priority: 'low', given: ['1'] },
  { platform: 'linux', priority: null, given: ['3'] },
  // On macOS, the tool has no priorities.
  { platform: 'darwin', priority: 'low', given: [] },
] as const)(
  'on $platform the tool gets the priority "$priority" as $given, and the staging gets the operation id of its download',
  async ({ platform, priority, given }) => {
    await fixture.close()
    fixture = await makeSmartBuildFixture({ platform })
    const { bindings, tool, world } = fixture
    world.settings = priority && { ...DEFAULT_APP_SETTING, smartBuildDownloadPriority: priority }
    await fixture.install(fixture.makeBuild(), id)
    const [download, stage] = await tool.runs()
    const valuesOf = (args: string[], name: string) => args.filter((_, at) => args[at - 1] === name)
    expect([valuesOf(download!, '--priority'), valuesOf(stage!, '--priority')]).toEqual([given, given])
    expect(valuesOf(stage!, '--operation-id')).toEqual([bindings.getById(id)!.operationId])
  },
)

const progress = { current_byte: 5, total_byte: 10, current_files: 1, total_files: 2 }

test.each([0, 3, 9])(
  'a paused download stays paused although its tool ends with %i, and can be resumed',
  async (stopCode) => {
    const { manager, page, bindings } = fixture
    const build = fixture.makeBuild()
    const errors = page.watch(SmartBuildChannels.errorStatus, id)
    const told = page.watch(SmartBuildChannels.downloadingStatus, id)
    const lastWords = '{"operation_id":"late"}\n{"current":99,"total":99}\n'
    await fixture.tool.order({ command: 'download', afterFiles: 1, end: 'waits', stopCode, lastWords })
    const { installDir, ...job } = add(build)
    await whileState({ downloading: true })
    await eventually(() => bindings.getById(id)?.operationId).toBeTruthy()
    await page.ask(SmartBuildChannels.cancelProgress, {
      controlId: id,
      controlBinding: bindings.getById(id)!,
      progress,
    })
    expect(manager.makeDownloadState(id)).toMatchObject({ downloading: false, onqueue: false })
    expect(bindings.getById(id)).toMatchObject({ paused: true, progress, downloaded: false })

    // Immediately, while the old tool is still shutting down.
    const resumed = await manager.addUpdateDownloadJob({ ...job, exactPathStaging: installDir, progress })
    expect(resumed).toMatchObject({ right: { progress, paused: false } })
    await fixture.idle()
    expect(await fixture.differences(build, installDir)).toEqual([])
    expect(bindings.getById(id)).toMatchObject({ staged: true, paused: false, progress: null })
    expect([errors.all, told.all.filter(({ current }) => current === 99)]).toEqual([[], []])
    expect(statuses()).toEqual(['CANCEL DOWNLOAD', 'BUILD COMPLETE'])
  },
)

test.each<[string, (job: AddUpdateDownloadJob) => Promise<unknown>]>([
  [
    'the next download',
    async (job) => {
      await fixture.manager.addUpdateDownloadJob(job)
      const downloads = async () => (await commandsRun()).filter((command) => command.startsWith('download'))
      await eventually(downloads).toHaveLength(2)
    },
  ],
  ['clearing the cache', () => fixture.manager.clearLocalCacheDirectory()],
  ['moving the cache', () => fixture.manager.changeLocalCacheDirectory(path.join(fixture.folder, 'new'))],
  ['uninstalling', () => fixture.manager.uninstall({ controlId: id, stageDir: '' })],
])('%s waits until a stopped tool has ended', async (_what, begin) => {
  const { bindings, manager, tool } = fixture
  const pidFile = path.join(fixture.folder, 'pid')
  await tool.order({ command: 'download', end: 'hangs', pidFile })
  const { installDir, ...job } = add()
  await eventually(() => existsSync(pidFile)).toBe(true)
  await manager.cancelProgress({ controlId: id, controlBinding: bindings.getById(id)!, progress })
  let hasEnded = false
  const work = begin({ ...job, exactPathStaging: installDir }).then(() => (hasEnded = true))
  // These runs do not wait for jobs. By the time that three of them have ended, any other tool would have started,
  // too.
  for (let run = 0; run < 3; run++) await manager.getActiveDiagnostic([])
  const isTooEarly = hasEnded
  process.kill(Number(await readFile(pidFile, 'utf8')), 'SIGKILL')
  await work
  expect(isTooEarly).toBe(false)
})

test('an install that is already being staged can still be paused without losing anything, and resumed', async () => {
  const { bindings, manager, tool } = fixture
  await tool.order({ command: 'stage install', afterFiles: 1, end: 'waits' })
  const build = fixture.makeBuild()
  const { installDir, ...job } = add(build)
  await eventually(() => existsSync(path.join(installDir, '.stage.json'))).toBe(true)
  await manager.cancelProgress({ controlId: id, controlBinding: bindings.getById(id)!, progress })
  expect(manager.makeDownloadState(id)).toMatchObject({ staging: false, downloading: false })
  expect(bindings.getById(id)).toMatchObject({ paused: true, staged: false, progress })
  await manager.addUpdateDownloadJob({ ...job, exactPathStaging: installDir, progress })
  await fixture.idle()
  expect(await fixture.differences(build, installDir)).toEqual([])
})

test('a download that waits for its turn can be paused, does not block others, and can be resumed later', async () => {
  const { manager, page, bindings } = fixture
  await fixture.tool.order({ command: 'download', afterFiles: 1, end: 'waits' })
  add()
  const build = fixture.makeBuild()
  const { installDir, ...job } = fixture.jobOf(build, 'waiting')
  manager.addDownloadJob({ installDir, ...job })
  await eventually(() => bindings.getById(id)?.operationId).toBeTruthy()
  const pause = (controlId: string) =>
    page.ask(SmartBuildChannels.cancelProgress, {
      controlId,
      controlBinding: bindings.getById(controlId)!,
      progress,
    })
  expect(manager.makeDownloadState('waiting')).toMatchObject({ onqueue: true })
  await pause('waiting')
  expect(manager.makeDownloadState('waiting')).toMatchObject({ onqueue: false, downloading: false })
  await pause(id)
  await fixture.idle()
  expect(bindings.getAll()).toMatchObject([{ paused: true }, { paused: true, downloaded: false }])

  await manager.addUpdateDownloadJob({ ...job, exactPathStaging: installDir })
  await fixture.idle()
  expect(await fixture.differences(build, installDir)).toEqual([])
})

test.each([0, 21, 23])(
  'a staging that ends with %i after it was cancelled is removed and never announced',
  async (stopCode) => {
    const { manager, page } = fixture
    const installed = page.hear(SmartBuildChannels.installationFinish)
    const uninstalled = page.hear(SmartBuildChannels.uninstallationFinish)
    const order = { command: 'stage install', afterFiles: 1, end: 'waits', lastWords: FINISHED } as const
    await fixture.tool.order({ ...order, stopCode })
    const { installDir } = add()
    await whileState({ staging: true })
    await eventually(() => existsSync(installDir)).toBe(true)
    const controlBinding = fixture.bindings.getById(id)!
    const cancelled = await manager.cancelProgress({ controlId: id, controlBinding, progress: null })
    expect(cancelled).toEqual({ _tag: 'Right', right: null })
    await fixture.idle()
    expect(installed.all).toEqual([])
    expect(uninstalled.all).toEqual([id])
    expect(await filesIn(installDir)).toEqual([])
    expect(fixture.bindings.getAll()).toEqual([])
    expect(statuses()).toEqual(['CANCEL STAGING'])
  },
)

test('a job without a session or without a tool ends, so that the next one can run', async () => {
  const { page, world } = fixture
  const errors = page.watch(SmartBuildChannels.errorStatus, id)
  world.isSignedIn = false
  add()
  await fixture.idle()
  expect(await commandsRun()).toEqual([])
  expect(errors.all).toEqual([])

  world.isSignedIn = true
  await rm(path.join(fixture.tool.libsDir, 'nimbrel-cli'), { recursive: true })
  add()
  await fixture.idle()
  expect(errors.all).toEqual([{ job: 'Download', code: '-1', text: 'Error CLI' }])
})

test('a download during which the member signs out can be resumed once somebody is signed in', async () => {
  const { bindings, manager, page, tool, world } = fixture
  const idle = page.hear(SmartBuildChannels.processFinish)
  await tool.order({ command: 'download', afterFiles: 1, end: 3 })
  const stop = bindings.events.subscribe('change', ({ operationId }) => (world.isSignedIn = !operationId))
  const build = fixture.makeBuild()
  const { installDir, ...job } = add(build)
  await fixture.idle()
  stop()
  expect(idle.all).toHaveLength(1)
  expect(bindings.getById(id)).toMatchObject({ downloaded: false })
  expect(manager.makeDownloadState(id)).toMatchObject({ downloading: false, onqueue: false })

  world.isSignedIn = true
  await manager.addUpdateDownloadJob({ ...job, exactPathStaging: installDir })
  await fixture.idle()
  expect(await fixture.differences(build, installDir)).toEqual([])
})

test('an automatic update that does not fit is refused once, with details of the disks', async () => {
  const { manager, page, world } = fixture
  const errors = page.watch(SmartBuildChannels.errorStatus, id)
  const idle = page.hear(SmartBuildChannels.processFinish)
  world.freeBytes = 100
  manager.addDownloadJob({ ...fixture.jobOf(fixture.makeBuild(), id), isAutoUpdate: true })
  await fixture.idle()
  expect(errors.all).toMatchObject([
    {
      job: 'Download',
      code: '101',
      availableDiskSpace: [
        { usage: 'stage', isInsufficient: true },
        { usage: 'cache', isInsufficient: true, availableSpace: 100 },
      ],
    },
  ])
  expect(await commandsRun()).toEqual(['download-info --base-url'])
  expect(fixture.bindings.getAll()).toEqual([])
  expect(idle.all).toHaveLength(1)
})

test('an update removes files that are no longer part of the build, and a switch keeps the date of the download', async () => {
  const { clock, manager, bindings } = fixture
  const old = fixture.makeBuild({ files: 5 })
  const installDir = await fixture.install(old, id)
  await writeFile(path.join(installDir, 'savegame'), 'mine')
  const next = fixture.makeBuild({ files: 3 })
  const { latestDownloadDate } = bindings.getById(id)!
  await clock.advance(1000)
  const job = { ...fixture.jobOf(next, id), exactPathStaging: installDir }
  await manager.addUpdateDownloadJob({ ...job, switchBuild: true })
  await fixture.idle()
  expect(await fixture.differences(next, installDir)).toEqual([])
  expect(await filesIn(installDir)).toEqual(
    ['.stage.json', ...Object.keys(next.files), 'savegame'].toSorted(),
  )
  expect(bindings.getById(id)).toMatchObject({ latestDownloadDate, buildId: next.id })
  await manager.addUpdateDownloadJob(job)
  expect(bindings.getById(id)).toMatchObject({ latestDownloadDate: clock.now() })
  expect(await manager.addUpdateDownloadJob({ ...job, controlId: 'unknown' })).toEqual({
    _tag: 'Left',
    left: null,
  })
})

test('the message about a migration is delayed by a second, later ones are not', async () => {
  const { page, clock, tool } = fixture
  const heard = page.watch(SmartBuildChannels.downloadingStatus, id)
  const migration = { current: 0, total: 0, status: 'migration_start' }
  await tool.order({ command: 'download', print: `${JSON.stringify(migration)}\n` })
  add()
  await fixture.idle()
  expect(heard.all.map(({ status }) => status)).not.toContain('migration_start')
  await clock.advance(1000)
  expect(heard.all.at(-1)).toEqual(migration)
})

test('a tool that does not end after its work does not block other jobs forever', async () => {
  const { bindings, clock, manager, tool } = fixture
  const pidFile = path.join(fixture.folder, 'pid')
  await tool.order({ command: 'stage install', afterFiles: 3, pidFile, print: FINISHED, end: 'hangs' })
  add()
  const next = fixture.jobOf(fixture.makeBuild(), 'next')
  manager.addDownloadJob(next)
  await eventually(() => bindings.getById(id)?.staged).toBe(true)
  await clock.advance(59_000)
  expect(isRunning(Number(await readFile(pidFile, 'utf8')))).toBe(true)
  await clock.advance(1000)
  await clock.advance(10_000)
  await fixture.idle()
  expect(bindings.getAll()).toMatchObject([
    { id, staged: true },
    { id: 'next', staged: true },
  ])
})

test('when the hub ends, downloads are paused with their progress, and can be resumed from there', async () => {
  const { bindings, manager } = fixture
  await fixture.tool.order({ command: 'download', afterFiles: 1, end: 'waits', stopCode: 9 })
  const build = fixture.makeBuild()
  const { installDir, ...job } = add(build)
  manager.addDownloadJob(fixture.jobOf(build, 'waiting'))
  await eventually(() => manager.state.downloadProgress.get(id)).toBeTruthy()
  await fixture.restart()
  const progress = { current_files: 1, total_files: 3, current_byte: expect.any(Number) }
  expect(bindings.getById(id)).toMatchObject({ paused: true, progress })
  expect(bindings.getById('waiting')).toMatchObject({ paused: true, progress: null })
  expect(fixture.manager.makeDownloadState(id).downloading).toBe(false)
  await fixture.manager.addUpdateDownloadJob({ ...job, exactPathStaging: installDir })
  await fixture.idle()
  expect(await fixture.differences(build, installDir)).toEqual([])
})

test('a tool that ignores a stop request is killed when the hub ends', async () => {
  const { clock, manager, tool } = fixture
  const pidFile = path.join(fixture.folder, 'pid')
  await tool.order({ command: 'download', end: 'hangs', pidFile })
  add()
  await eventually(() => existsSync(pidFile)).toBe(true)
  const stopped = manager.stop()
  await clock.advance(1500)
  await stopped
  const pid = Number(await readFile(pidFile, 'utf8'))
  await eventually(() => isRunning(pid)).toBe(false)
})
