import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readFile, rename, rm, symlink, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { repeat, systemClock } from '../../../shared/core/clock.ts'
import { left, right } from '../../../shared/core/result.ts'
import { DEFAULT_APP_SETTING } from '../../../shared/frame/settings.ts'
import type { PurgeSetting } from '../../../shared/frame/settings.ts'
import { SmartBuildChannels } from '../../../shared/installers/smart-build-channels.ts'
import { manualClock } from '../../../test/clock.ts'
import { prepareDiskTroubles } from '../../../test/harness/killable-hub/disk-troubles.ts'
import { hasLinks } from '../../../test/has-links.ts'
import { isWindows } from '../../../test/test-platform.ts'
import { filesIn } from '../../../test/files-in.ts'
import { eventually, makeSmartBuildFixture } from '../testing/fixture.ts'
import type { SmartBuildFixture } from '../testing/fixture.ts'
import { compareSpace, getDriveLetter } from './disk-checks.ts'
import { makePurgePattern, schedule } from './purge.ts'

const id = 'control-1'

const diskTroubles = await prepareDiskTroubles()
let fixture: SmartBuildFixture
beforeEach(async () => {
  fixture = await makeSmartBuildFixture()
})
afterEach(() => fixture.close())

const folderNamed = (name: string) => path.join(fixture.folder, name)
async function write(file: string, content = 'mine') {
  await mkdir(path.dirname(file), { recursive: true })
  await writeFile(file, content)
}
const change = (folder: string) => fixture.page.ask(SmartBuildChannels.changeLocalCacheDirectory, folder)

const cacheIn = (name: string) => folderNamed(`${name}/kelvo-hub-cache`)
const record = () => folderNamed('data/dbLocalCacheDirectory.json')

test('the cache can be moved, and builds are then installed from its new folder', async () => {
  const { manager, tool } = fixture
  const build = fixture.makeBuild()
  await fixture.install(build, id)
  const old = manager.getLocalCacheDirectory()
  const before = await filesIn(old)
  const moving = change(folderNamed('new'))
  // This install is requested during the move and waits until it has ended.
  const waiting = fixture.install(build, 'control-2')
  const isAvailable = new Set<boolean>()
  let isMoving = true
  void moving.then(() => (isMoving = false))
  while (isMoving) {
    isAvailable.add(manager.makeDownloadState(id).localCacheAvailability)
    await new Promise((resolve) => setImmediate(resolve))
  }
  expect([...isAvailable]).toContain(false)
  expect(await moving).toEqual(right(null))
  expect(manager.makeDownloadState(id).localCacheAvailability).toBe(true)
  expect(await fixture.differences(build, await waiting)).toEqual([])
  expect((await tool.runs()).at(-1)).toContain(cacheIn('new'))
  expect(await filesIn(cacheIn('new'))).toEqual(before)
  expect(await filesIn(old)).toEqual([])

  await fixture.restart()
  expect(fixture.manager.getLocalCacheDirectory()).toBe(cacheIn('new'))
  expect(await change(old)).toEqual(right(null))
  expect(await filesIn(old)).toEqual(before)
})

test("the member's own files are kept, whether they were there before the cache or not", async () => {
  const { manager, page } = fixture
  await write(folderNamed('pictures/holiday.jpg'))
  await write(path.join(manager.getLocalCacheDirectory(), 'files', 'block'), '12345')
  expect(await change(folderNamed('pictures'))).toEqual(right(null))
  expect(await page.ask(SmartBuildChannels.getLocalCacheDirectory, null)).toBe(cacheIn('pictures'))
  expect(await page.ask(SmartBuildChannels.getSizeLocalCacheDirectory, null)).toBe(5)
  await write(folderNamed('pictures/party.jpg'))
  expect(await page.ask(SmartBuildChannels.clearLocalCacheDirectory, null)).toBe(true)
  expect(await filesIn(folderNamed('pictures'))).toEqual(['holiday.jpg', 'party.jpg'])
  expect(await page.ask(SmartBuildChannels.getSizeLocalCacheDirectory, null)).toBe(0)
})

test.runIf(hasLinks)("other paths to the cache's folder count as the same folder", async () => {
  await write(path.join(fixture.manager.getLocalCacheDirectory(), 'block'))
  await change(folderNamed('new'))
  await symlink(folderNamed('new'), folderNamed('link'))
  for (const name of ['new', 'link', 'new/kelvo-hub-cache', 'link/kelvo-hub-cache']) {
    expect(await change(folderNamed(name))).toEqual(right(null))
  }
  expect(await change(folderNamed('link/kelvo-hub-cache/inner'))).toMatchObject({ _tag: 'Left' })
  expect(fixture.manager.getLocalCacheDirectory()).toBe(cacheIn('new'))
  expect(await filesIn(folderNamed('new'))).toEqual(['kelvo-hub-cache/block'])
})

test('an interrupted move continues at the next start', async () => {
  const old = fixture.manager.getLocalCacheDirectory()
  await write(path.join(old, 'files', 'one'))
  await write(path.join(cacheIn('new'), 'files', 'two'))
  await write(record(), JSON.stringify({ path: cacheIn('new'), movedFrom: old }))
  await fixture.restart()
  await fixture.idle()
  expect(fixture.manager.getLocalCacheDirectory()).toBe(cacheIn('new'))
  expect(await filesIn(cacheIn('new'))).toEqual(['files/one', 'files/two'])
  expect(await filesIn(old)).toEqual([])
  expect(JSON.parse(await readFile(record(), 'utf8'))).toEqual({ path: cacheIn('new') })
})

test('an interrupted move waits until a disconnected drive is back', async () => {
  const drive = folderNamed('drive')
  await write(path.join(drive, 'old/kelvo-hub-cache/one'))
  await write(
    record(),
    JSON.stringify({ path: cacheIn('new'), movedFrom: path.join(drive, 'old/kelvo-hub-cache') }),
  )
  await rename(drive, folderNamed('unplugged'))
  await fixture.restart()
  await fixture.idle()
  expect(fixture.manager.getLocalCacheDirectory()).toBe(cacheIn('new'))
  await rename(folderNamed('unplugged'), drive)
  await fixture.restart()
  await fixture.idle()
  expect(await filesIn(cacheIn('new'))).toEqual(['one'])
})

test('a move does not begin if the hub cannot save a record of it', async () => {
  const cache = fixture.manager.getLocalCacheDirectory()
  await write(path.join(cache, 'block'))
  await mkdir(record(), { recursive: true })
  expect(await change(folderNamed('new'))).toEqual(left('Move Directory Failed'))
  expect(fixture.manager.getLocalCacheDirectory()).toBe(cache)
  expect(await filesIn(cache)).toEqual(['block'])
})

test('the cache cannot be moved into itself, and neither moved nor cleared while a job uses it', async () => {
  const { manager } = fixture
  const cache = manager.getLocalCacheDirectory()
  await write(path.join(cache, 'files', 'block'))
  expect(await change(cache)).toEqual(right(null))
  expect(await change(path.join(cache, 'inner'))).toMatchObject({ _tag: 'Left' })
  expect(await filesIn(cache)).toEqual(['files/block'])

  await fixture.tool.order({ command: 'download', afterFiles: 1, end: 'waits' })
  manager.addDownloadJob(fixture.jobOf(fixture.makeBuild(), id))
  await eventually(() => manager.makeDownloadState(id).downloading).toBe(true)
  await expect(fixture.page.ask(SmartBuildChannels.clearLocalCacheDirectory, null)).rejects.toThrow('in use')
  expect(await filesIn(cache)).toContain('files/block')
  const busy = left('Ignored - download/staging currently in progress')
  expect(await change(folderNamed('new'))).toEqual(busy)
  expect(manager.getLocalCacheDirectory()).toBe(cache)
})

test('clearing the cache removes everything except for files that another program holds', async () => {
  const { clock, manager, page } = fixture
  const cache = manager.getLocalCacheDirectory()
  for (const name of ['builds/1.json', 'files/block']) await write(path.join(cache, name))
  diskTroubles.refuse({ folder: path.join(cache, 'builds'), changes: 4, code: 'EBUSY' })
  const failed = expect(page.ask(SmartBuildChannels.clearLocalCacheDirectory, null)).rejects.toThrow('EBUSY')
  const stopTicking = repeat(systemClock, 10, () => clock.advance(1000))
  await failed
  stopTicking()
  expect(await filesIn(cache)).toEqual(['builds/1.json'])
})

const OTHER_DISK = '/dev/shm'
test.skipIf(isWindows || !existsSync(OTHER_DISK))(
  'a move to another disk is undone if it fails on the way',
  async () => {
    const { manager } = fixture
    const cache = manager.getLocalCacheDirectory()
    const target = await mkdtemp(path.join(OTHER_DISK, 'cache-'))
    await write(path.join(cache, 'files', 'block'), '12345')
    // A pipe cannot be copied, so the move fails.
    execFileSync('mkfifo', [path.join(cache, 'files', 'pipe')])
    expect(await change(target)).toEqual(left('Move Directory Failed'))
    expect(manager.getLocalCacheDirectory()).toBe(cache)
    expect(await filesIn(cache)).toEqual(['files/block', 'files/pipe'])
    expect(manager.makeDownloadState(id).localCacheAvailability).toBe(true)

    await rm(path.join(cache, 'files', 'pipe'))
    expect(await change(target)).toEqual(right(null))
    expect(await readFile(path.join(target, 'kelvo-hub-cache', 'files', 'block'), 'utf8')).toBe('12345')
    expect(await filesIn(cache)).toEqual([])

    // As if the hub had ended while a file was being copied.
    await write(path.join(cache, 'files', 'large'), '1234567')
    await write(path.join(target, 'kelvo-hub-cache', 'files', 'large.moving'), '123')
    await write(record(), JSON.stringify({ path: path.join(target, 'kelvo-hub-cache'), movedFrom: cache }))
    await fixture.restart()
    await fixture.idle()
    expect(await filesIn(target)).toEqual(['kelvo-hub-cache/files/block', 'kelvo-hub-cache/files/large'])
    expect(await readFile(path.join(target, 'kelvo-hub-cache/files/large'), 'utf8')).toBe('1234567')
    expect(await filesIn(cache)).toEqual([])
    await rm(target, { recursive: true })
  },
)

test('the default folder is used if the record of the chosen one cannot be read', async () => {
  const cache = fixture.manager.getLocalCacheDirectory()
  await write(record(), '{"path":')
  await fixture.restart()
  expect(fixture.manager.getLocalCacheDirectory()).toBe(cache)
})

test("a cache that an older hub has put among the member's own files is only emptied by the tool", async () => {
  const legacy = folderNamed('pictures')
  await write(path.join(legacy, 'holiday.jpg'))
  await write(record(), JSON.stringify({ path: legacy }))
  await fixture.restart()
  const { page, tool } = fixture
  const build = fixture.makeBuild()
  await fixture.install(build, id)
  const cached = async () => (await filesIn(legacy)).filter((name) => name.startsWith('files'))
  expect(await cached()).toHaveLength(3)
  expect(await page.ask(SmartBuildChannels.clearLocalCacheDirectory, null)).toBe(true)
  expect(await cached()).toEqual([])
  expect(await readFile(path.join(legacy, 'holiday.jpg'), 'utf8')).toBe('mine')
  await tool.order({ command: 'cache purge', end: 1 })
  await expect(page.ask(SmartBuildChannels.clearLocalCacheDirectory, null)).rejects.toThrow()

  await fixture.install(build, 'control-2')
  expect(await change(folderNamed('new'))).toEqual(right(null))
  expect(await cached()).toEqual([])
  expect(await readFile(path.join(legacy, 'holiday.jpg'), 'utf8')).toBe('mine')
  expect(await filesIn(folderNamed('new'))).toEqual([])
  expect(await fixture.differences(build, await fixture.install(build, 'control-3'))).toEqual([])
})

test.each(['', '.', 'new'])('the path "%s" is refused for the cache', async (folder) => {
  const cache = fixture.manager.getLocalCacheDirectory()
  expect(await change(folder)).toEqual(left('Create Directory Failed'))
  expect(fixture.manager.getLocalCacheDirectory()).toBe(cache)
})

const GIB = 1024 ** 3
const info = (download: number, build: number) => ({
  download_size: download * GIB,
  build_size: build * GIB,
  free_space: 0,
})
const disk = (free: number) => ({ free: free * GIB })

test.each([
  {
    what: 'a build that fits only without its download',
    needs: {
      cacheDir: '/cache',
      stagingPath: '/games',
      cacheDisk: disk(100),
      stageDisk: disk(100),
      info: info(30, 80),
    },
    stage: { isInsufficient: true, availableSpace: 70 * GIB },
    cache: { isInsufficient: false, availableSpace: 100 * GIB },
  },
  {
    what: 'a disk too small for the download alone',
    needs: {
      cacheDir: 'C:\\cache',
      stagingPath: 'c:\\games',
      cacheDisk: disk(20),
      stageDisk: disk(20),
      info: info(30, 1),
    },
    stage: { isInsufficient: true, availableSpace: 0 },
    cache: { isInsufficient: true, driveLetter: 'c:' },
  },
  {
    what: 'two disks, each with its own needs',
    needs: {
      cacheDir: 'C:\\cache',
      stagingPath: 'D:\\games',
      cacheDisk: disk(20),
      stageDisk: disk(80),
      info: info(30, 80),
    },
    stage: { isInsufficient: false, driveLetter: 'd:' },
    cache: { isInsufficient: true },
  },
  {
    what: 'a disk that cannot be read, and a tool that says nothing',
    needs: { cacheDir: '/cache', stagingPath: '/games', cacheDisk: null, stageDisk: null, info: null },
    stage: { isInsufficient: false, isGetAvailableDiskError: true, requiredSpace: 7, availableSpace: 0 },
    cache: { isInsufficient: false, isGetAvailableDiskError: true, isGetDownloadInfoError: true },
  },
])('disk space: $what', ({ needs, stage, cache }) => {
  expect(compareSpace({ ...needs, buildSize: 7 })).toMatchObject([
    { usage: 'stage', ...stage },
    { usage: 'cache', ...cache },
  ])
})

test('a disk is identified by its letter, its volume or the root', () => {
  expect(['C:\\a', '/Volumes/Data/games', '/home'].map(getDriveLetter)).toEqual(['c:', 'Data', '/'])
})

test('the tool reports the size of a download, except while another one is running', async () => {
  const { manager, page, tool } = fixture
  const build = fixture.makeBuild()
  const selected = { selectedBuildId: build.id, selectedGameId: build.content.gameId }
  const bytes = Object.values(build.files).reduce((sum, file) => sum + file.bytes, 0)
  const asked = await page.ask(SmartBuildChannels.getPredownloadInfo, selected)
  expect(asked).toMatchObject({ download_size: bytes, build_size: bytes })

  await tool.order({ command: 'download-info', end: 'waits' })
  await tool.order({ command: 'download', afterFiles: 1, end: 'waits' })
  const stopped = manager.getPreDownloadInfo(selected)
  await eventually(async () => (await tool.runs()).length).toBe(2)
  manager.addDownloadJob(fixture.jobOf(build, id))
  expect(await stopped).toBeNull()
  await eventually(tool.runs).toHaveLength(3)
  expect(await manager.getPreDownloadInfo(selected)).toBeNull()
  expect(await tool.runs()).toHaveLength(3)
})

const limitTo = (maximumSize: number, scheduleTime: PurgeSetting['scheduleTime']) => {
  fixture.world.settings = {
    ...DEFAULT_APP_SETTING,
    smartBuildSchedulePurgeManagement: { selectedOption: 'maximum-size', maximumSize, scheduleTime },
  }
}

test.each([
  [{ hour: '11', minute: '45', period: 'PM' }, '0 45 23 * * *'],
  [{ hour: '0', minute: '5', period: 'PM' }, '0 5 12 * * *'],
  [{ hour: '00', minute: '00', period: 'AM' }, '0 00 00 * * *'],
  [{ hour: '14', minute: '30' }, '0 30 14 * * *'],
])('the cache is checked daily at %j', (time, pattern) => {
  expect(makePurgePattern(time)).toBe(pattern)
})

test('a schedule fires every day at its time, even after the machine has slept', async () => {
  const clock = manualClock(new Date(2027, 0, 4, 9).getTime())
  const ticks: string[] = []
  const stop = schedule('0 30 14 * * *', clock, () =>
    ticks.push(new Date(clock.now()).toString().slice(8, 21)),
  )
  await clock.advance(30 * 3_600_000)
  expect(ticks).toEqual(['04 2027 14:30', '05 2027 14:30'])
  stop()
  expect(clock.pending()).toBe(0)
})

test('a single schedule follows the settings, and ends with them', async () => {
  const { clock, manager, world } = fixture
  const timersAfter = async (change: () => unknown) => {
    change()
    await manager.initiateMaximumSchedulerManagement()
    return clock.pending()
  }
  const before = clock.pending()
  expect(await timersAfter(() => limitTo(5, { hour: '1', minute: '0' }))).toBe(before + 1)
  expect(await timersAfter(() => limitTo(5, { hour: '2', minute: '0' }))).toBe(before + 1)
  const purge = world.settings!.smartBuildSchedulePurgeManagement
  expect(await timersAfter(() => (purge.selectedOption = 'no-maximum-size'))).toBe(before)
  expect(await timersAfter(() => (purge.selectedOption = 'maximum-size'))).toBe(before + 1)
  manager.stopMaximumSchedulerManagement()
  expect(clock.pending()).toBe(before)
})

test('a cache above its limit is purged once no other job is running, and the member is told that it waits and that it begins', async () => {
  const { clock, manager, page, tool, world } = fixture
  const build = fixture.makeBuild()
  await fixture.install(build, id)
  const notices = page.hear(SmartBuildChannels.initiateMaximumSchedule)
  const now = new Date(clock.now())
  limitTo(6000, { hour: String(now.getHours()), minute: String(now.getMinutes() + 1) })
  await page.ask(SmartBuildChannels.initiateMaximumSchedulerManagement, null)
  await tool.order({ command: 'stage verify', end: 'waits' })
  manager.addVerifyJob(id)
  await eventually(() => manager.makeDownloadState(id).verify).toBe(true)
  await clock.advance(60_000)
  await eventually(() => notices.all).toMatchObject([{ status: 'queue' }])
  await manager.cancelProgress({
    controlId: id,
    controlBinding: fixture.bindings.getById(id)!,
    progress: { current_byte: 0, total_byte: 0, current_files: 0, total_files: 0 },
  })
  await fixture.idle()
  expect(notices.all.map(({ status }) => status)).toEqual(['queue', 'running'])
  expect(world.notices).toHaveLength(2)
  expect(await manager.getSizeLocalCacheDirectory()).toBeLessThan(7000)
  expect((await tool.runs()).at(-1)!.join(' ')).toContain('smartbuild cache purge --cache-size-limit 6000')
})

test('the member is not told about a purge that is not needed, even while another job is running', async () => {
  const { manager, tool, world } = fixture
  await tool.order({ command: 'download', end: 'waits' })
  manager.addDownloadJob(fixture.jobOf(fixture.makeBuild(), id))
  limitTo(5, { hour: '0', minute: '0' })
  await manager.addPurgeJob()
  expect([world.notices, manager.getRunningJobs()]).toEqual([[], [id]])
})

test('the next job can run after a purge that fails or is not needed', async () => {
  const { manager, page, tool } = fixture
  const idle = page.hear(SmartBuildChannels.processFinish)
  await write(path.join(manager.getLocalCacheDirectory(), 'block'), '12345')
  limitTo(5, { hour: '0', minute: '0' })
  await manager.addPurgeJob()
  await fixture.idle()
  expect(await tool.runs()).toEqual([])
  limitTo(4, { hour: '0', minute: '0' })
  await tool.order({ command: 'cache purge', end: 'killed' })
  await manager.addPurgeJob()
  await fixture.idle()
  expect(await tool.runs()).toHaveLength(1)
  expect(idle.all).toHaveLength(2)
  expect(await readFile(path.join(manager.getLocalCacheDirectory(), 'block'), 'utf8')).toBe('12345')
})
