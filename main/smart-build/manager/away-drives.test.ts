/** Members keep builds and the cache on removable drives. */
import { existsSync } from 'node:fs'
import { mkdir, rename, rm, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { isLeft, left, right } from '../../../shared/core/result.ts'
import { SmartBuildChannels } from '../../../shared/installers/smart-build-channels.ts'
import type { SampleBuild } from '../../../studio/studio.ts'
import { eventually, makeSmartBuildFixture } from '../testing/fixture.ts'
import type { SmartBuildFixture } from '../testing/fixture.ts'

const id = 'control-1'
/**
 * The page gets error codes as text, so these are strings. The first is expected when the drive of
 * the build is missing, the second when that of the cache is.
 */
const BUILD_IS_AWAY = '103'
const CACHE_IS_AWAY = '104'

let fixture: SmartBuildFixture
let build: SampleBuild
const inFolder = (name: string) => path.join(fixture.folder, name)
beforeEach(async () => {
  fixture = await makeSmartBuildFixture()
  build = fixture.makeBuild()
  // The drive is a plain folder within the fixture. The folder of the build itself is not made
  // here, so the install has to create it.
  await mkdir(inFolder('drive/games'), { recursive: true })
})
afterEach(() => fixture.close())

/**
 * Built anew on each call, because the fixture and the sample build are replaced before every
 * test.
 */
const job = () => ({ ...fixture.jobOf(build, id), installDir: inFolder('drive/games/comet') })
/**
 * Renaming makes every path on the drive vanish at once while its files stay intact, as if it were
 * unplugged. Both drives would get the same new name, so only one can be away at a time. The
 * returned function renames it back, which fails if something has meanwhile put files at the old
 * path.
 */
async function takeAway(drive = 'drive'): Promise<() => Promise<void>> {
  await rename(inFolder(drive), inFolder('unplugged'))
  return () => rename(inFolder('unplugged'), inFolder(drive))
}
async function install() {
  fixture.manager.addDownloadJob(job())
  await fixture.idle()
  expect(known()).toMatchObject({ staged: true })
}
const known = () => fixture.bindings.getById(id)
/**
 * Resuming takes the same job as installing, except that the folder goes by another property name
 * and must be the exact place of the build.
 */
const resume = () => {
  const { installDir, ...asked } = job()
  return fixture.manager.addUpdateDownloadJob({ ...asked, exactPathStaging: installDir })
}
const errorsOf = () => fixture.page.watch(SmartBuildChannels.errorStatus, id)
async function isWhole() {
  await fixture.idle()
  expect(await fixture.differences(build, job().installDir)).toEqual([])
  expect(known()).toMatchObject({ staged: true, broken: false })
}

// Nothing has been installed under this id yet, so a missing parent folder must not be taken for a
// disconnected drive here, unlike in the tests below.
test('a new build is installed even if the member has removed the folders above it by hand', async () => {
  await rm(inFolder('drive'), { recursive: true })
  await install()
  await isWhole()
})

test('a build on a disconnected drive is changed neither by a check, a repair or a removal nor by a restart of the hub', async () => {
  await install()
  const installed = known()
  const bringBack = await takeAway()
  const errors = errorsOf()
  fixture.manager.addVerifyJob(id)
  // Waiting after each job keeps the order of the two expected errors fixed.
  await fixture.idle()
  fixture.manager.addRepairJob(id)
  await fixture.idle()
  expect(errors.all).toMatchObject([
    { job: 'Verify', code: BUILD_IS_AWAY },
    { job: 'Repair', code: BUILD_IS_AWAY },
  ])
  // Both kinds of removal must be refused, even the one that takes the whole folder. If a missing
  // folder counted as already removed, the record would be lost while the files remain on the
  // drive.
  const wish = { controlId: id, stageDir: job().installDir }
  expect(await fixture.manager.uninstall(wish)).toEqual(left(null))
  expect(await fixture.manager.uninstall({ ...wish, isRemoveAll: true })).toEqual(left(null))
  expect(isLeft(await resume())).toBe(true)
  await fixture.restart()
  expect(known()).toEqual(installed)
  // No step may have recreated the path, since a new folder there would lie on the wrong disk and
  // stand in the way of the returning drive.
  expect(existsSync(inFolder('drive'))).toBe(false)

  await bringBack()
  await isWhole()
  expect(await fixture.manager.uninstall(wish)).toEqual(right(null))
  expect([known(), existsSync(job().installDir)]).toEqual([null, false])
})

// The two cases differ only in the code with which the tool ends. Neither code may be believed
// once the drive is gone: the page gets 103 instead of 2 or 15, and the record stays as it was.
test.each([
  { command: 'stage verify', code: 2, begin: () => fixture.manager.addVerifyJob(id) },
  { command: 'stage verify', code: 15, begin: () => fixture.manager.addVerifyJob(id) },
])('a verification that loses its drive and ends with $code marks nothing as broken', async (run) => {
  await install()
  const installed = known()
  // Both files lie outside the drive, so they stay reachable after it is taken away. The first
  // shows that the tool is running, and writing the second lets it end.
  const [pidFile, until] = [inFolder('pid'), inFolder('go')]
  await fixture.tool.order({ command: run.command, pidFile, until, end: run.code })
  const errors = errorsOf()
  run.begin()
  await eventually(() => existsSync(pidFile)).toBe(true)
  const bringBack = await takeAway()
  await writeFile(until, '')
  await fixture.idle()
  expect(errors.all).toMatchObject([{ job: 'Verify', code: BUILD_IS_AWAY }])
  expect(known()).toEqual(installed)
  await bringBack()
  await isWhole()
})

test('a build whose drive is disconnected during its removal stays known, and can be removed once the drive is back', async () => {
  await install()
  const [pidFile, until] = [inFolder('pid'), inFolder('go')]
  // The tool reports success here, yet the removal must still fail, because its files could not be
  // confirmed as gone.
  await fixture.tool.order({ command: 'stage uninstall', pidFile, until, end: 0 })
  const wish = { controlId: id, stageDir: job().installDir }
  const removal = fixture.manager.uninstall(wish)
  await eventually(() => existsSync(pidFile)).toBe(true)
  const bringBack = await takeAway()
  await writeFile(until, '')
  expect(await removal).toEqual(left(null))
  // The build no longer counts as staged, but its record remains so that the removal can be
  // repeated, and nothing is still held.
  expect([known()?.staged, fixture.world.held]).toEqual([false, []])
  await bringBack()
  expect(await fixture.manager.uninstall(wish)).toEqual(right(null))
  expect([known(), existsSync(job().installDir)]).toEqual([null, false])
})

// In the first case the download survives the loss of the build's drive, so the error only comes
// from the staging after it. In the other two the tool ends with 9, but the page is told 103 or
// 104, depending on which drive is missing.
test.each([
  { what: 'download', command: 'download', drive: 'drive', end: undefined, told: ['Staging', BUILD_IS_AWAY] },
  { what: 'staging', command: 'stage install', drive: 'drive', end: 9, told: ['Staging', BUILD_IS_AWAY] },
  { what: 'download', command: 'download', drive: 'other', end: 9, told: ['Download', CACHE_IS_AWAY] },
])('an install that loses "$drive" during its $what is paused, and can be resumed', async (run) => {
  const { command, drive, end, told } = run
  const [pidFile, until] = [inFolder('pid'), inFolder('go')]
  await fixture.tool.order({ command, afterFiles: 1, pidFile, until, ...(end !== undefined && { end }) })
  const errors = errorsOf()
  // The cache must move before the job is added, so that build and cache lie on different drives
  // and one can be lost without the other.
  expect(await fixture.manager.changeLocalCacheDirectory(inFolder('other/cache'))).toEqual(right(null))
  fixture.manager.addDownloadJob(job())
  await eventually(() => existsSync(pidFile)).toBe(true)
  const bringBack = await takeAway(drive)
  await writeFile(until, '')
  await fixture.idle()
  expect(errors.all.map((error) => [error.job, error.code])).toEqual([told])
  expect(known()).toMatchObject({ staged: false, paused: true })
  expect(fixture.world.forgotten).toEqual([])
  await bringBack()
  await resume()
  await isWhole()
})

test('a download that is cancelled without its drive is stopped, and its files can be removed once the drive is back', async () => {
  const { manager, tool } = fixture
  // The staging is halted first so that the build's folder already holds files. After the restart,
  // the resumed job is caught in its download, which gives the cancellation both a running tool
  // and files to remove.
  await tool.order({ command: 'stage install', afterFiles: 1, end: 'waits' })
  manager.addDownloadJob(job())
  await eventually(() => existsSync(path.join(job().installDir, '.stage.json'))).toBe(true)
  await fixture.restart()
  await tool.order({ command: 'download', end: 'waits' })
  await resume()
  await eventually(() => fixture.manager.makeDownloadState(id).downloading).toBe(true)
  const bringBack = await takeAway()
  const wish = { controlId: id, controlBinding: known()!, progress: null }
  // A left result here means that the files could not be removed. The job has ended all the same,
  // and the record must survive for the second attempt, which passes the same request.
  expect(await fixture.manager.cancelProgress(wish)).toEqual(left(null))
  expect(fixture.manager.getRunningJobs()).toEqual([])
  expect(known()).not.toBeNull()
  await bringBack()
  expect(await fixture.manager.cancelProgress(wish)).toEqual(right(null))
  expect([known(), existsSync(job().installDir)]).toEqual([null, false])
})
