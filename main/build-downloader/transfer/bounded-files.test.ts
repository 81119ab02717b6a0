import { mkdir, mkdtemp, readdir, readFile, rm, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { filesAndFoldersIn } from '../../../test/files-in.ts'
import { hasLinks } from '../../../test/has-links.ts'
import {
  deleteDirUpToBasePath,
  deleteFileUpToBasePath,
  ensureDirUpToBasepath,
  ensureFileForInstall,
  tryLstat,
} from './bounded-files.ts'

let base = ''
beforeEach(async () => {
  base = await mkdtemp(path.join(tmpdir(), 'bounded-'))
})
afterEach(() => rm(base, { recursive: true, force: true }))
const at = (...names: string[]) => path.join(base, ...names)

test('whatever has the name of a new file makes way for it, but an existing file keeps its content', async () => {
  await mkdir(at('folder/full'), { recursive: true })
  await writeFile(at('outside'), 'mine')
  await symlink(at('outside'), at('link'))
  await writeFile(at('file'), 'kept')
  await writeFile(at('parent'), 'in the way')
  for (const name of ['folder', 'link', 'parent/child', 'new/deep/file']) {
    expect(await ensureFileForInstall(at(name), base)).toBe(true)
    expect(await readFile(at(name), 'utf8')).toBe('')
    expect((await tryLstat(at(name)))?.isFile()).toBe(true)
  }
  expect(await ensureFileForInstall(at('file'), base)).toBe(false)
  expect(await readFile(at('file'), 'utf8')).toBe('kept')
  expect(await readFile(at('outside'), 'utf8')).toBe('mine')
})

test('files created at the same time share the new folder that replaces a link', async () => {
  await mkdir(at('drive'))
  for (let round = 1; round <= 20; round++) {
    await symlink(at('drive'), at(`data ${round}`))
    const files = Array.from({ length: 10 }, (_, file) => at(`data ${round}`, `${file % 5}`))
    await Promise.all(files.map((file) => ensureFileForInstall(file, base)))
    expect(await readdir(at(`data ${round}`))).toHaveLength(5)
  }
  expect(await readdir(at('drive'))).toEqual([])
})

test('nothing is created outside the base folder or if the base folder is missing', async () => {
  await expect(ensureFileForInstall(at('../elsewhere'), base)).rejects.toThrow()
  await expect(ensureFileForInstall(base, base)).rejects.toThrow()
  await expect(ensureDirUpToBasepath(at('gone/a/b'), at('gone'))).rejects.toThrow()
  expect(await readdir(base)).toEqual([])
})

test.runIf(hasLinks)('the base folder may be a link, but nothing behind other links is removed', async () => {
  await mkdir(at('drive/empty'), { recursive: true })
  await symlink(at('drive'), at('link'), 'junction')
  await ensureDirUpToBasepath(at('link'), at('link'))
  expect(await deleteDirUpToBasePath(at('link/empty'), base)).toBe(false)
  expect(await readdir(at('drive'))).toEqual(['empty'])
})

test('an interrupted removal continues with the remaining empty folders', async () => {
  await mkdir(at('a/b'), { recursive: true })
  await deleteFileUpToBasePath(at('a/b/c/file'), base)
  expect(await readdir(base)).toEqual([])
})

test('empty parent folders are removed up to the first one in use, but never the base folder', async () => {
  await mkdir(at('a/b/c'), { recursive: true })
  await writeFile(at('a/b/c/file'), '')
  await writeFile(at('a/my.save'), '')
  await deleteFileUpToBasePath(at('a/b/c/file'), base)
  expect(await filesAndFoldersIn(base)).toEqual(['a', 'a/my.save'])
  await deleteFileUpToBasePath(at('a'), base)
  await deleteFileUpToBasePath(at('a/my.save'), base)
  expect(await readdir(base)).toEqual([])
  expect(await deleteDirUpToBasePath(base, base)).toBe(false)
  expect((await tryLstat(base))?.isDirectory()).toBe(true)
})
