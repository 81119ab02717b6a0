import fs from 'node:fs'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { syncBuiltinESMExports } from 'node:module'
import os from 'node:os'
import path from 'node:path'

import { expect, onTestFinished, test, vi } from 'vitest'

import { listFolder } from './list-folder.ts'

/** Makes `readdir` list everything as links, as Windows does for files that OneDrive syncs. */
function callEverythingLink(): void {
  const { readdir } = fs.promises
  const spy = vi.spyOn(fs.promises, 'readdir').mockImplementation((async (
    ...asked: Parameters<typeof readdir>
  ) => {
    const entries = (await readdir(...asked)) as unknown as fs.Dirent[]
    return entries.map(({ name }) => ({
      name,
      isFile: () => false,
      isDirectory: () => false,
      isSymbolicLink: () => true,
    }))
  }) as unknown as typeof readdir)
  syncBuiltinESMExports()
  onTestFinished(() => {
    spy.mockRestore()
    syncBuiltinESMExports()
  })
}

test('files and folders that OneDrive syncs are recognised, although Windows lists them as links', async () => {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'list-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  await writeFile(path.join(folder, 'game.exe'), '')
  await fs.promises.mkdir(path.join(folder, 'data'))
  callEverythingLink()
  const entries = await listFolder(folder)
  const kinds = entries.map((entry) => [
    entry.name,
    { isFile: entry.isFile(), isFolder: entry.isDirectory() },
  ])
  expect(Object.fromEntries(kinds)).toEqual({
    data: { isFile: false, isFolder: true },
    'game.exe': { isFile: true, isFolder: false },
  })
})
