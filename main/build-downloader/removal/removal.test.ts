import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import type { ProgressFileLazyReconstr, ProgressLazyReconstr } from '../../../shared/installers/progress.ts'
import { filesAndFoldersIn } from '../../../test/files-in.ts'
import { removeFilesByManifest, removeFilesByProgress } from './remove-files.ts'
import { uninstall, UninstallController } from './uninstall.ts'

let folder = ''
let control = { controlId: 'a', appDirectory: '' }

beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'removal-'))
  control = { controlId: 'a', appDirectory: path.join(folder, 'game') }
})
afterEach(() => rm(folder, { recursive: true, force: true }))

async function fill(...files: string[]): Promise<void> {
  for (const file of files) {
    await mkdir(path.dirname(path.join(control.appDirectory, file)), { recursive: true })
    await writeFile(path.join(control.appDirectory, file), 'x')
  }
}

const filesLeft = () => filesAndFoldersIn(folder)

const staged: ProgressFileLazyReconstr = {
  committed: true,
  isDelta: true,
  tempFileName: 'data/levels/one.pak-.bak',
  blocks: { '0': { written: true, reconstructed: true, tempFileName: 'data/levels/one.pak--0' } },
}
const makeProgress = (): ProgressLazyReconstr => ({
  v: '1-lazy',
  status: 'installed',
  buildId: 'b',
  appVersion: '1',
  obsoleteFiles: { 'old/readme.txt': { removed: false }, '../outside.txt': { removed: false } },
  files: {
    'game.exe': { committed: true, isDelta: true, blocks: {} },
    'data/levels/one.pak': structuredClone(staged),
    '../outside.txt': { committed: true, isDelta: false, blocks: {} },
  },
})

const ofTheBuild = [
  'game.exe',
  'old/readme.txt',
  'data/levels/one.pak',
  'data/levels/one.pak--0',
  'data/levels/one.pak-.bak',
  'a.progress',
  'a.manifest',
  'a.datasource',
]

test('an uninstall removes all files of the build, and nothing outside its folder', async () => {
  await fill(...ofTheBuild, '../outside.txt')
  const progress = makeProgress()
  expect(await uninstall({ controller: new UninstallController(), control, progress })).toBe(true)
  expect(await filesLeft()).toEqual(['outside.txt'])
  expect(progress.status).toBe('removing')
})

test("the member's own files are kept, together with their folders", async () => {
  await fill(...ofTheBuild, 'data/levels/my.save')
  await uninstall({ controller: new UninstallController(), control, progress: makeProgress() })
  expect(await filesLeft()).toEqual(['game', 'game/data', 'game/data/levels', 'game/data/levels/my.save'])
})

test('a removal that is stopped keeps the records that it needs to continue', async () => {
  await fill(...ofTheBuild)
  const controller = new UninstallController()
  controller.emit('stop', null)
  expect(await uninstall({ controller, control, progress: makeProgress() })).toBe(false)
  expect(await filesLeft()).toContain('game/a.progress')

  const progress = makeProgress()
  let removed = 0
  const params = { isActive: () => removed < 1, onProgressFileRemoved: () => removed++ }
  expect(await removeFilesByProgress({ control, progress, params })).toBe(false)
  expect(Object.values(progress.files).map((file) => file.committed)).toEqual([false, true, true])
})

test('a removal that was interrupted while it removed folders removes the rest when it is repeated', async () => {
  await fill('game.exe')
  await mkdir(path.join(control.appDirectory, 'data'))
  await uninstall({ controller: new UninstallController(), control, progress: makeProgress() })
  expect(await filesLeft()).toEqual([])
})

test('a removal by manifest removes only its files, and nothing if the manifest is invalid', async () => {
  await fill('game.exe', 'data/levels/one.pak', 'data/levels/two.pak')
  const files = ['data/levels/one.pak', '../game/game.exe/..', 'missing'].map((file) => ({
    path: file,
    uuid: 'u',
    filesize: 1,
    checksum: '',
    blocks: [],
  }))
  const manifest = {
    buildId: 'b',
    appId: 'g',
    baseUrls: [],
    displayVersion: '1',
    buildInfoVersion: '1',
    files,
  }
  const params = { isActive: () => true }
  expect(await removeFilesByManifest({ control, manifest, params })).toBe(true)
  expect(await removeFilesByManifest({ control, manifest: { files }, params })).toBeNull()
  expect(await filesLeft()).toEqual([
    'game',
    'game/data',
    'game/data/levels',
    'game/data/levels/two.pak',
    'game/game.exe',
  ])
})
