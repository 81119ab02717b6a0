import { existsSync } from 'node:fs'
import { mkdir, readdir, readFile, rename, symlink, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { isLeft, left, right } from '../../../shared/core/result.ts'
import { SmartBuildChannels } from '../../../shared/installers/smart-build-channels.ts'
import { SmartBuildControlBindingCodec } from '../../../shared/installers/smart-build-stores.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import { hasLinks } from '../../../test/has-links.ts'
import { filesIn } from '../../../test/files-in.ts'
import { prepareDiskTroubles } from '../../../test/harness/killable-hub/disk-troubles.ts'
import { bindToStorage } from '../../files/list-file.ts'
import { eventually, makeSmartBuildFixture } from '../testing/fixture.ts'
import type { SmartBuildFixture } from '../testing/fixture.ts'

const disk = await prepareDiskTroubles()
const id = 'control-1'
const NO_PROGRESS = { current_byte: 0, total_byte: 0, current_files: 0, total_files: 0 }

let fixture: SmartBuildFixture
beforeEach(async () => {
  fixture = await makeSmartBuildFixture()
})
afterEach(() => fixture.close())

const folderNamed = (name: string) => path.join(fixture.folder, name)

async function write(file: string): Promise<string> {
  await mkdir(path.dirname(file), { recursive: true })
  await writeFile(file, 'mine')
  return file
}

const uninstall = (controlId: string, stageDir: string) =>
  fixture.page.ask(SmartBuildChannels.uninstall, { controlId, stageDir, isRemoveAll: true })

test('a folder is removed as a whole only if the hub itself has put the build there', async () => {
  const elsewhere = await write(folderNamed('elsewhere/holiday.jpg'))
  const installDir = await fixture.install(fixture.makeBuild(), id)
  await symlink(path.dirname(elsewhere), path.join(installDir, 'linked'))
  for (const folder of [path.dirname(elsewhere), '', '.']) {
    expect(await uninstall('unknown', folder)).toEqual(right(null))
  }
  const whenSaved: unknown[] = []
  fixture.bindings.settled = async () => {
    whenSaved.push([fixture.bindings.getById(id)?.staged, existsSync(installDir)])
  }
  expect(await uninstall(id, path.dirname(elsewhere))).toEqual(right(null))
  expect(whenSaved).toEqual([[false, true]])
  expect(existsSync(installDir)).toBe(false)
  expect(await readFile(elsewhere, 'utf8')).toBe('mine')
})

test.runIf(hasLinks)('a build behind a link is removed completely, not only its link', async () => {
  const installDir = await fixture.install(fixture.makeBuild(), id)
  const moved = folderNamed('other-drive')
  await rename(installDir, moved)
  await symlink(moved, installDir)
  expect(await uninstall(id, installDir)).toEqual(right(null))
  expect(await filesIn(moved)).toEqual([])
})

test("if the folder also contains the member's own files or another build, only the build is removed, and the folder is not renamed", async () => {
  const build = fixture.makeBuild()
  const documents = folderNamed('home/Documents')
  const letter = await write(path.join(documents, 'letter.txt'))
  fixture.manager.addDownloadJob({ ...fixture.jobOf(build, id), installDir: documents })
  await fixture.idle()
  const renaming = { control: fixture.bindings.getById(id)!, name: folderNamed('games/renamed') }
  expect(await fixture.manager.renameFolder(renaming)).toMatchObject({ left: { code: 'EINVAL' } })
  await uninstall(id, documents)
  expect(await filesIn(documents)).toEqual([path.basename(letter)])

  const installDir = await fixture.install(build, 'outer')
  const inner = await write(path.join(installDir, 'inner', 'game'))
  fixture.usedFolders.add(() => [{ controlId: 'plain', folder: path.dirname(inner) }])
  await uninstall('outer', installDir)
  expect(await filesIn(installDir)).toEqual(['inner/game'])
})

test('on a full disk, a removal saves that the build is incomplete as soon as there is room', async () => {
  const { bindings, clock, manager, tool } = fixture
  const installDir = await fixture.install(fixture.makeBuild(), id)
  const records = folderNamed('builds')
  const files = { main: () => records, backup: () => `${records}.bak` }
  const saved = async () =>
    (JSON.parse(await readFile(records, 'utf8')) as SmartBuildControlBinding[]).map(({ staged }) => staged)
  bindings.settled = (await bindToStorage(bindings, SmartBuildControlBindingCodec, files, clock)).settled
  bindings.update({ id })
  await bindings.settled()

  disk.refuse({ folder: records, changes: 2, code: 'ENOSPC' })
  await tool.order({ command: 'stage uninstall', print: 'The first file is gone', until: folderNamed('go') })
  const removal = manager.uninstall({ controlId: id, stageDir: installDir })
  // If the hub were killed now, it would read this at its next start.
  await eventually(saved).toEqual([false])
  await write(folderNamed('go'))
  expect(await removal).toEqual(right(null))
})

test('if an older hub has installed two builds into one folder, removing one keeps the other', async () => {
  const { bindings, manager, page } = fixture
  const build = fixture.makeBuild()
  const installDir = await fixture.install(build, id)
  bindings.add({ ...bindings.getById(id)!, id: 'second' })
  // A repair or an update of one would replace the files of the other.
  const errors = page.watch(SmartBuildChannels.errorStatus, id)
  manager.addVerifyJob(id)
  await fixture.idle()
  manager.addRepairJob(id)
  const update = { ...fixture.jobOf(build, id), exactPathStaging: installDir }
  expect(isLeft(await manager.addUpdateDownloadJob(update))).toBe(true)
  await fixture.idle()
  expect(errors.all).toMatchObject([
    { job: 'Verify', code: '102' },
    { job: 'Repair', code: '102' },
  ])

  expect(await uninstall(id, installDir)).toEqual(right(null))
  expect(bindings.getAll()).toMatchObject([{ id: 'second', staged: true }])
  expect(await fixture.differences(build, installDir)).toEqual([])
  expect(await uninstall('second', installDir)).toEqual(right(null))
  expect(existsSync(installDir)).toBe(false)
})

test('an install is refused if the previous build could not be removed from its folder, and works later', async () => {
  const { bindings, manager, tool, page } = fixture
  const build = fixture.makeBuild()
  const installDir = await fixture.install(build, id)
  await tool.order({ command: 'stage uninstall', until: folderNamed('go'), end: 7 })
  const removal = manager.uninstall({ controlId: id, stageDir: installDir })
  const errors = page.watch(SmartBuildChannels.errorStatus, 'next')
  const job = { ...fixture.jobOf(build, 'next'), installDir }
  manager.addDownloadJob(job)
  await write(folderNamed('go'))
  expect(await removal).toEqual(left(7))
  await fixture.idle()
  expect(errors.all).toMatchObject([{ code: '102' }])
  expect(bindings.getAll()).toMatchObject([{ id, staged: false }])

  expect(await manager.uninstall({ controlId: id, stageDir: installDir })).toEqual(right(null))
  await fixture.install(build, 'next')
  expect(await fixture.differences(build, fixture.jobOf(build, 'next').installDir)).toEqual([])
})

test('a folder that another build uses and a path that is not absolute are refused', async () => {
  const { manager, page, bindings, tool, world } = fixture
  const errors = page.watch(SmartBuildChannels.errorStatus, 'late')
  const build = fixture.makeBuild()
  const installDir = await fixture.install(build, id)
  const runs = (await tool.runs()).length
  const places = [installDir, path.join(installDir, 'data'), path.dirname(installDir), '', 'games']
  for (const place of places) {
    manager.addDownloadJob({ ...fixture.jobOf(build, 'late'), installDir: place })
  }
  await eventually(() => errors.all).toEqual(places.map(() => expect.objectContaining({ code: '102' })))
  expect(bindings.getAll()).toMatchObject([{ id, staged: true }])
  expect(world.forgotten).toEqual(places.map(() => 'late'))
  expect(await tool.runs()).toHaveLength(runs)

  const other = await fixture.install(build, 'control-2')
  const control = bindings.getById('control-2')!
  for (const name of ['renamed', installDir, path.join(installDir, 'data')]) {
    expect(await manager.renameFolder({ control, name })).toMatchObject({ left: { code: 'EINVAL' } })
  }
  const { installDir: _, ...job } = fixture.jobOf(build, 'control-2')
  expect(isLeft(await manager.addUpdateDownloadJob({ ...job, exactPathStaging: installDir }))).toBe(true)
  expect(await fixture.differences(build, other)).toEqual([])
})

test("renaming moves the build's own folder, whatever folder the page names", async () => {
  const installDir = await fixture.install(fixture.makeBuild(), id)
  const mine = await write(folderNamed('mine/letter.txt'))
  const control = { ...fixture.bindings.getById(id)!, pathStaging: path.dirname(mine), staged: false }
  const name = folderNamed('games/renamed')
  expect(await fixture.page.ask(SmartBuildChannels.renameFolder, { control, name })).toEqual(right(null))
  expect([existsSync(mine), existsSync(installDir), existsSync(name)]).toEqual([true, false, true])
  expect(fixture.bindings.getById(id)).toMatchObject({ pathStaging: name, staged: true })
  // As if the hub had ended before the new path was saved.
  fixture.bindings.update({ id, pathStaging: installDir })
  await fixture.restart()
  expect(fixture.bindings.getById(id)).toMatchObject({ pathStaging: name })

  const unknown = await fixture.manager.renameFolder({ control: { id: 'unknown' }, name: installDir })
  expect(unknown).toMatchObject({ left: { code: 'ENOENT' } })
  const taken = path.dirname(mine)
  expect(isLeft(await fixture.manager.renameFolder({ control, name: taken }))).toBe(true)
  // The last renaming has failed. Even if the build's drive is disconnected at the next start, the hub must not expect
  // the build in that folder.
  await rename(name, `${name} away`)
  await fixture.restart()
  expect(fixture.bindings.getById(id)).toMatchObject({ pathStaging: name })
})

test('a folder cannot be renamed while the tool works in it', async () => {
  const { bindings, manager, tool } = fixture
  const installDir = await fixture.install(fixture.makeBuild(), id)
  const renaming = { control: bindings.getById(id)!, name: folderNamed('games/renamed') }
  const busy = { left: { code: 'EBUSY' } }
  await tool.order({ command: 'stage verify', end: 'waits' })
  manager.addVerifyJob(id)
  expect(await manager.renameFolder(renaming)).toMatchObject(busy)
  await manager.cancelProgress({ controlId: id, controlBinding: renaming.control, progress: NO_PROGRESS })
  await tool.order({ command: 'stage uninstall', until: folderNamed('go') })
  const removal = manager.uninstall({ controlId: id, stageDir: installDir })
  expect(await manager.renameFolder(renaming)).toMatchObject(busy)
  await write(folderNamed('go'))
  expect(await removal).toEqual(right(null))
})

test('a build whose folder is being renamed is removed from its new folder', async () => {
  const { bindings, manager } = fixture
  const installDir = await fixture.install(fixture.makeBuild(), id)
  const renaming = { control: bindings.getById(id)!, name: folderNamed('games/renamed') }
  const renamed = manager.renameFolder(renaming)
  while (!manager.state.renamings.has(id)) await new Promise(setImmediate)
  expect(await manager.renameFolder(renaming)).toMatchObject({ left: { code: 'EBUSY' } })
  expect(await uninstall(id, installDir)).toEqual(right(null))
  expect(await renamed).toEqual(right(null))
  expect(bindings.getById(id)).toBeNull()
  expect(await readdir(folderNamed('games'))).toEqual([])
})

test('a build whose folder is being renamed is started from its new folder', async () => {
  const { manager } = fixture
  await fixture.install(fixture.makeBuild(), id)
  const name = folderNamed('games/renamed')
  const renamed = manager.renameFolder({ control: { id }, name })
  while (!manager.state.renamings.has(id)) await new Promise(setImmediate)
  const missing = { controlId: id, entryPoint: 'none.exe', envVars: {}, launchArguments: [] }
  const payload = { control: { appDirectory: name } }
  expect(await manager.execute(missing)).toMatchObject({ left: { load: { data: { payload } } } })
  expect(await renamed).toEqual(right(null))
})

test('a cancelled staging is known until its files are removed, and the next build in its folder waits for that', async () => {
  const { bindings, manager, tool } = fixture
  const build = fixture.makeBuild()
  await tool.order({ command: 'stage install', afterFiles: 1, end: 'waits' })
  await tool.order({ command: 'stage uninstall', until: folderNamed('go') })
  const job = fixture.jobOf(build, id)
  manager.addDownloadJob(job)
  await eventually(() => existsSync(path.join(job.installDir, '.stage.json'))).toBe(true)
  const cancelled = manager.cancelProgress({
    controlId: id,
    controlBinding: bindings.getById(id)!,
    progress: null,
  })
  await eventually(async () => (await tool.runs()).at(-1)?.[2]).toBe('uninstall')
  expect(bindings.getById(id)).toMatchObject({ downloaded: false, staged: false })

  manager.addDownloadJob({ ...fixture.jobOf(build, 'next'), installDir: job.installDir })
  await eventually(() => manager.makeDownloadState('next').staging).toBe(true)
  // These runs do not wait for jobs. By the time that three of them have ended, any other tool would have started,
  // too.
  for (let run = 0; run < 3; run++) await manager.getActiveDiagnostic([])
  expect((await tool.runs()).filter((args) => args[2] === 'install')).toHaveLength(1)
  await write(folderNamed('go'))
  expect(await cancelled).toEqual(right(null))
  await fixture.idle()
  expect(bindings.getAll()).toMatchObject([{ id: 'next', staged: true }])
  expect(await fixture.differences(build, job.installDir)).toEqual([])
})

test('a second uninstall joins the first, and a build that is requested again in the meantime is installed again', async () => {
  const { bindings, manager, tool } = fixture
  const build = fixture.makeBuild()
  const installDir = await fixture.install(build, id)
  await tool.order({ command: 'stage uninstall', until: folderNamed('go') })
  const wish = { controlId: id, stageDir: installDir }
  const removals = Promise.all([manager.uninstall(wish), manager.uninstall(wish)])
  const removalRuns = async () => (await tool.runs()).filter((args) => args[2] === 'uninstall')
  await eventually(removalRuns).toHaveLength(1)
  // Must have no effect: a verification would take the removed files for damage and restore them.
  manager.addVerifyJob(id)
  expect(manager.getRunningJobs()).toEqual([])
  await manager.addUpdateDownloadJob({ ...fixture.jobOf(build, id), exactPathStaging: installDir })
  await write(folderNamed('go'))
  expect(await removals).toEqual([right(null), right(null)])
  await fixture.idle()
  expect(await removalRuns()).toHaveLength(1)
  expect(bindings.getById(id)).toMatchObject({ staged: true })
  expect(await fixture.differences(build, installDir)).toEqual([])
})
