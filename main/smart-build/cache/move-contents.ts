import { cp, lstat, mkdir, rm, rmdir } from 'node:fs/promises'
import path from 'node:path'

import { listFolder } from '../../files/list-folder.ts'
import { renamePatiently } from '../../files/write-file.ts'

async function isFolder(place: string): Promise<boolean> {
  return lstat(place).then(
    (facts) => facts.isDirectory(),
    () => false,
  )
}

/** False if the two places are on different disks. */
async function tryRename(from: string, to: string): Promise<boolean> {
  try {
    await renamePatiently(from, to)
    return true
  } catch (thrown) {
    if ((thrown as NodeJS.ErrnoException).code === 'EXDEV') return false
    throw thrown
  }
}

/** The file gets its new name only when it is completely copied, and is then removed from its old place. */
async function moveToOtherDisk(from: string, to: string): Promise<void> {
  const beside = `${to}.moving`
  try {
    await cp(from, beside, { preserveTimestamps: true, verbatimSymlinks: true })
    await renamePatiently(beside, to)
  } catch (error) {
    await rm(beside, { force: true })
    throw error
  }
  await rm(from)
}

/** Moves everything in a folder into another one. Merges folders of the same name, and replaces files. */
export async function moveContents(from: string, to: string): Promise<void> {
  await mkdir(to, { recursive: true })
  for (const entry of await listFolder(from)) {
    const source = path.join(from, entry.name)
    const target = path.join(to, entry.name)
    const joins = entry.isDirectory() && (await isFolder(target))
    if (!joins) {
      await rm(target, { recursive: true, force: true })
      if (await tryRename(source, target)) continue
    }
    if (entry.isDirectory()) {
      await moveContents(source, target)
      await rmdir(source)
    } else {
      await moveToOtherDisk(source, target)
    }
  }
}
