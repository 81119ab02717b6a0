/**
 * Files that the member has put into a build's folder, or has moved away and linked, must survive everything that is
 * done to the build.
 */
import { lstat, mkdir, readdir, readFile, rename, symlink, writeFile } from 'node:fs/promises'

import { afterEach, beforeEach, expect, test } from 'vitest'

import type { InstallMode } from '../../../shared/installers/install-mode.ts'
import { generated, inserted } from '../../../studio/content/content.ts'
import { filesAndFoldersIn } from '../../../test/files-in.ts'
import { hasLinks } from '../../../test/has-links.ts'
import { prepareDiskTroubles } from '../../../test/harness/killable-hub/disk-troubles.ts'
import { uninstall, UninstallController } from '../removal/uninstall.ts'
import { makeInstallFixture } from './testing/install-fixture.ts'
import type { InstallFixture } from './testing/install-fixture.ts'

let host: InstallFixture
beforeEach(async () => {
  host = await makeInstallFixture()
})
afterEach(() => host.close())

const game = () => host.studio.world.game('Comet')
const OLD = { 'data/maps/a.pak': 'a', 'data/maps/gone.pak': 'gone', 'data/b.pak': 'b', 'game.exe': 'play' }
const NEW = { 'data/maps/a.pak': 'new', 'data/maps/c.pak': 'c', 'data/b.pak': 'b', 'game.exe': 'play' }

/** Moves a folder of the build to another drive and leaves a link, as a member may do. */
async function linkDataFolder(): Promise<void> {
  await rename(host.pathOf('data'), host.pathOf('../drive'))
  await symlink(host.pathOf('../drive'), host.pathOf('data'))
}

const filesOnDrive = () => filesAndFoldersIn(host.pathOf('../drive'))

test.runIf(hasLinks).each<[string, InstallMode['t'], typeof OLD | typeof NEW]>([
  ['an update', 'LOCALDIFFCACHE', NEW],
  ['a repair', 'LOCALDIFFCACHE', OLD],
  ['a clean install', 'CLEANINSTALL', NEW],
])('%s installs the whole build and changes nothing behind a linked folder', async (_, mode, files) => {
  await host.install(game().build({ files: OLD }))
  await linkDataFolder()
  const next = game().build({ files })
  const run = await host.install(next, mode)
  expect([run.told, run.isFinished]).toEqual([[], true])
  expect(await host.differences(next)).toEqual([])
  expect((await lstat(host.pathOf('data'))).isDirectory()).toBe(true)
  expect((await lstat(host.pathOf('data (kept)'))).isSymbolicLink()).toBe(true)
  expect(await filesOnDrive()).toEqual(['b.pak', 'maps', 'maps/a.pak', 'maps/gone.pak'])
  expect(await readFile(host.pathOf('../drive/maps/a.pak'), 'utf8')).toBe('a')
})

test.runIf(hasLinks)('a clean install keeps a linked folder in the place of one of its files', async () => {
  await host.install(game().build({ files: OLD }))
  await linkDataFolder()
  const next = game().build({ files: { data: 'a file' } })
  await host.install(next, 'CLEANINSTALL')
  expect(await host.differences(next)).toEqual([])
  expect((await lstat(host.pathOf('data (kept)'))).isSymbolicLink()).toBe(true)
})

test.runIf(hasLinks)('an uninstall keeps a linked folder and its files', async () => {
  await host.install(game().build({ files: OLD }))
  await linkDataFolder()
  await mkdir(host.pathOf('../drive/maps/empty'))
  const { control } = host
  const progress = await host.storedProgress()
  await uninstall({ controller: new UninstallController(), control, progress })
  expect(await readdir(control.appDirectory)).toEqual(['data'])
  expect(await filesOnDrive()).toEqual(['b.pak', 'maps', 'maps/a.pak', 'maps/empty', 'maps/gone.pak'])
})

test("an update keeps the member's files whose names it needs itself", async () => {
  const content = generated('a', 300_000)
  await host.install(game().build({ files: { 'a.pak': content } }))
  const own = ['a.pak-.bak', 'a.pak--0', 'a.pak--1', 'maps/my.map', 'sounds']
  await mkdir(host.pathOf('maps'))
  for (const file of own) await writeFile(host.pathOf(file), `mine: ${file}`)

  const files = { 'a.pak': inserted(content, { at: 10, bytes: 3 }), maps: 'a file', 'sounds/a.wav': 'a' }
  const next = game().build({ files })
  const run = await host.install(next, 'LOCALDIFFCACHE')
  expect([run.told, run.isFinished, run.phases.has('reconstructing')]).toEqual([[], true, true])
  expect(await host.differences(next)).toEqual([])
  const kept = ['a.pak-.bak', 'a.pak--0', 'a.pak--1', 'maps (kept)/my.map', 'sounds (kept)']
  expect(await host.filesOnDisk()).toEqual([...kept, ...Object.keys(files)].toSorted())
  for (const [at, file] of kept.entries()) {
    expect(await readFile(host.pathOf(file), 'utf8')).toBe(`mine: ${own[at]}`)
  }
})

test.each([
  [
    { 'shape/inner.pak': 'old', 'game.exe': 'play' },
    { shape: 'new', 'game.exe': 'play' },
  ],
  [
    { shape: 'old', 'game.exe': 'play' },
    { 'shape/inner.pak': 'new', 'game.exe': 'play' },
  ],
])("an obsolete file that is locked for a moment is not taken for the member's own", async (old, next) => {
  const disk = await prepareDiskTroubles()
  await host.install(game().build({ files: old }))
  const build = game().build({ files: next })
  disk.refuse({ folder: host.pathOf('shape'), changes: 1, code: 'EBUSY' })
  const run = await host.install(build, 'LOCALDIFFCACHE')
  expect([run.told, run.isFinished]).toEqual([['PatchErrorRemoveObsolete'], true])
  expect(await host.filesOnDisk()).toEqual(Object.keys(next).toSorted())
})
