/*
 * Tests what the manager does with a build that is already installed: verifying, repairing,
 * uninstalling, renaming, launching and packing diagnostics. Before each test a new fixture
 * installs the sample build under one control id, and the tests then damage its files or order the
 * tool to end in a certain way. Such an order has to be placed before the job that it is meant
 * for. Jobs are started on the manager directly or through the page's channels, and queued ones
 * are awaited with idle. The results are then read from the bindings, the files on disk, the
 * tool's list of runs and the events that the page has received.
 */
import { mkdir, rename, rm, symlink, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { SmartBuildChannels } from '../../../shared/installers/smart-build-channels.ts'
import type { SampleBuild } from '../../../studio/studio.ts'
import { eventually, filesIn, makeSmartBuildFixture } from '../fixture.ts'
import type { SmartBuildFixture } from '../fixture.ts'

const id = 'control-1'

let fixture: SmartBuildFixture
let build: SampleBuild
let installDir = ''
beforeEach(async () => {
  fixture = await makeSmartBuildFixture()
  build = fixture.makeBuild()
  installDir = await fixture.install(build, id)
})
afterEach(() => fixture.close())

const programOf = (sample: SampleBuild) => path.join(installDir, sample.content.entryPoint)
/**
 * Takes the newest runs and keeps the second and third argument of each. For staging these are the
 * command and its subcommand, as in "stage verify", but a download has no subcommand, so its first
 * option shows up instead, as in "download --base-url".
 */
const lastCommands = async (count: number) =>
  (await fixture.tool.runs()).slice(-count).map((args) => args.slice(1, 3).join(' '))

async function verify() {
  // The watch begins before the job is asked for, so that an early error is not missed.
  const errors = fixture.page.watch(SmartBuildChannels.errorStatus, id)
  await fixture.page.ask(SmartBuildChannels.addVerifyJob, id)
  await fixture.idle()
  return errors.all
}

test('a damaged build is repaired within its verification, before anything else has its turn', async () => {
  const broken: unknown[] = []
  // Subscribed after the install, so the changes made by that are not in the list. The
  // subscription names no control, so later changes of the second job can land in it too, and only
  // the first three values are compared.
  fixture.bindings.events.subscribe('change', (binding) => broken.push(binding.broken))
  await writeFile(programOf(build), 'damaged')
  fixture.manager.addVerifyJob(id)
  // Queued while the verification is still unfinished. The repair has to come before this job's
  // first command, so that no other job finds the build half checked.
  fixture.manager.addDownloadJob(fixture.jobOf(build, 'control-2'))
  await fixture.idle()
  expect(await lastCommands(5)).toEqual([
    'stage verify',
    'stage repair',
    'download-info --base-url',
    'download --base-url',
    'stage install',
  ])
  expect(broken.slice(0, 3)).toEqual([false, true, false])
  expect(await fixture.differences(build, installDir)).toEqual([])
})

test('a repair that fails leaves the build marked as broken', async () => {
  const errors = fixture.page.watch(SmartBuildChannels.errorStatus, id)
  await writeFile(programOf(build), 'damaged')
  await fixture.tool.order({ command: 'stage repair', end: 'killed' })
  fixture.manager.addVerifyJob(id)
  await fixture.idle()
  // A killed process has no exit code, so the page gets the text "null" and not a number.
  expect(errors.all).toEqual([{ job: 'Repair', code: 'null', text: 'Error CLI' }])
  expect(fixture.bindings.getById(id)).toMatchObject({ broken: true, staged: true })
  // The order covered a single run of the tool, so this second repair succeeds and clears the
  // mark.
  fixture.manager.addRepairJob(id)
  await fixture.idle()
  expect(fixture.bindings.getById(id)).toMatchObject({ broken: false })
})

test('a folder that holds no build gets it anew, and keeps what else lies there', async () => {
  // Without this file the tool finds no build in the folder, so the manager downloads and stages
  // it again instead of repairing it.
  await rm(path.join(installDir, '.stage.json'))
  await writeFile(programOf(build), 'damaged')
  await writeFile(path.join(installDir, 'savegame'), 'mine')
  expect(await verify()).toEqual([])
  expect(await lastCommands(3)).toEqual(['stage verify', 'download --base-url', 'stage install'])
  expect(await fixture.differences(build, installDir)).toEqual([])
  // The comparison above does not object to extra files, so the survival of this one needs its own
  // check.
  expect(await filesIn(installDir)).toContain('savegame')
  expect(fixture.bindings.getById(id)).toMatchObject({ staged: true })
})

test('any other end of a verification is an error, and changes nothing', async () => {
  // With the drive present, the tool's own code reaches the page: 9 becomes "9".
  await fixture.tool.order({ command: 'stage verify', afterFiles: 1, end: 9 })
  expect(await verify()).toEqual([{ job: 'Verify', code: '9', text: 'Error CLI' }])
  expect(fixture.bindings.getById(id)).toMatchObject({ staged: true, broken: false })
})

test('nothing is uninstalled while it is being verified', async () => {
  await fixture.tool.order({ command: 'stage verify', end: 'waits' })
  fixture.manager.addVerifyJob(id)
  await eventually(() => fixture.manager.makeDownloadState(id).verify).toBe(true)
  // The result is right although nothing was removed, so it alone does not prove a removal. The
  // binding and the files are checked for that reason.
  expect(await fixture.manager.uninstall({ controlId: id, stageDir: installDir })).toEqual(right(null))
  expect(fixture.bindings.getById(id)).not.toBeNull()
  expect(await fixture.differences(build, installDir)).toEqual([])
})

// The last column lists the files that remain, and null stands for all that were there before. An
// empty list is not null, so the second case really expects an empty folder.
test.each([
  { what: 'the tool takes the build only', request: {}, left: ['savegame'] },
  { what: 'the whole folder can go', request: { isRemoveAll: true }, left: [] },
  { what: 'the files can stay', request: { isKeepBuildBinary: true }, left: null },
])('uninstalling: $what', async ({ request, left: leftFiles }) => {
  const uninstalled = fixture.page.hear(SmartBuildChannels.uninstallationFinish)
  await writeFile(path.join(installDir, 'savegame'), 'mine')
  const before = await filesIn(installDir)
  const argument = { controlId: id, stageDir: installDir, ...request }
  expect(await fixture.page.ask(SmartBuildChannels.uninstall, argument)).toEqual(right(null))
  expect(await filesIn(installDir)).toEqual(leftFiles ?? before)
  expect(fixture.bindings.getAll()).toEqual([])
  expect(uninstalled.all).toEqual([id])
})

test('an uninstall is announced even when its folder is gone or the tool fails', async () => {
  const uninstalled = fixture.page.hear(SmartBuildChannels.uninstallationFinish)
  // This control has no binding and its folder never existed. That counts as a successful removal,
  // and the page still hears of it.
  const gone = { controlId: 'control-2', stageDir: path.join(fixture.folder, 'gone') }
  expect(await fixture.manager.uninstall(gone)).toEqual(right(null))
  await fixture.tool.order({ command: 'stage uninstall', end: 7 })
  // The tool's code is passed on as a failure, yet the binding is dropped and the end announced,
  // unlike with a disconnected drive, where the record is kept.
  expect(await fixture.manager.uninstall({ controlId: id, stageDir: installDir })).toEqual(left(7))
  expect(uninstalled.all).toEqual(['control-2', id])
  expect(fixture.bindings.getAll()).toEqual([])
})

test('a build moves with its folder, unless that cannot be moved', async () => {
  // A copy, so that it keeps the old path when the binding changes. The second rename therefore
  // starts from a folder that has already moved and fails with ENOENT, and the binding must keep
  // the name from the first.
  const control = structuredClone(fixture.bindings.getById(id)!)
  const name = path.join(fixture.folder, 'games', 'renamed')
  expect(await fixture.page.ask(SmartBuildChannels.renameFolder, { control, name })).toEqual(right(null))
  expect(fixture.bindings.getById(id)).toMatchObject({ pathStaging: name })
  const failed = await fixture.manager.renameFolder({ control, name: `${name} again` })
  expect(failed).toMatchObject({ left: { code: 'ENOENT' } })
  expect(fixture.bindings.getById(id)).toMatchObject({ pathStaging: name })
  await rename(name, installDir)
})

test('several sessions of a game run side by side, and the page hears of each end', async () => {
  const { manager, page } = fixture
  const ended = page.hear(SmartBuildChannels.executeFinish)
  await mkdir(path.join(installDir, 'bin'), { recursive: true })
  // The game is a link to the sleep command, so the launch argument sets how many seconds a
  // session lasts.
  await symlink('/bin/sleep', path.join(installDir, 'bin', 'game'))
  const launch = (seconds: string) =>
    page.ask(SmartBuildChannels.execute, {
      controlId: id,
      entryPoint: 'bin/game',
      envVars: {},
      launchArguments: [seconds],
    })
  await launch('0.1')
  const second = await launch('60')
  expect(manager.makeDownloadState(id)).toMatchObject({ isRunning: true, isRunningMultiInstance: true })
  await ended.until()
  // The first session has ended after 0.1 seconds while the second still sleeps, so the two flags
  // now differ.
  expect(manager.makeDownloadState(id)).toMatchObject({ isRunning: false, isRunningMultiInstance: true })
  // Ends the second session early, as it would otherwise last 60 seconds. The check of the tag
  // also lets the compiler accept the access to the process id.
  if (second._tag === 'Right') process.kill(second.right.pid!)
  await eventually(() => manager.makeDownloadState(id).isRunningMultiInstance).toBe(false)
  expect(await launch('1').then(() => manager.execute({ ...unknown }))).toEqual(left(null))
})
/**
 * Declared below the test that uses it, which works because the test's body runs only after the
 * whole module has been evaluated.
 */
const unknown = { controlId: 'unknown', entryPoint: 'game', envVars: {}, launchArguments: [] }

test('the diagnostics of chosen operations are packed into a file', async () => {
  // The install before each test has left operations behind, and their ids are what gets packed.
  const ids = fixture.operations.getAll().map(({ operationId }) => operationId)
  const packed = await fixture.page.ask(SmartBuildChannels.getActiveDiagnostic, ids)
  expect(packed).toMatch(/diagnostics-\d+\.txt$/)
  await fixture.tool.order({ command: 'package', end: 1 })
  expect(await fixture.manager.getActiveDiagnostic(ids)).toBeNull()
})
