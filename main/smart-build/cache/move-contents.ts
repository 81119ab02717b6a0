import { cp, lstat, mkdir, readdir, rename, rm, rmdir } from 'node:fs/promises'
import path from 'node:path'

async function isFolder(place: string): Promise<boolean> {
  return lstat(place).then(
    (facts) => facts.isDirectory(),
    () => false,
  )
}

/** Between disks a file is copied first and then removed, so that it is always in one of the two places. */
async function moveEntry(from: string, to: string): Promise<void> {
  try {
    await rename(from, to)
  } catch (thrown) {
    if ((thrown as NodeJS.ErrnoException).code !== 'EXDEV') throw thrown
    await cp(from, to, { recursive: true, preserveTimestamps: true })
    await rm(from, { recursive: true })
  }
}

/** Moves all that is in a folder. It joins what lies in the other one, and takes the place of equal names there. */
export async function moveContents(from: string, to: string): Promise<void> {
  await mkdir(to, { recursive: true })
  for (const name of await readdir(from)) {
    const source = path.join(from, name)
    const target = path.join(to, name)
    if ((await isFolder(source)) && (await isFolder(target))) {
      await moveContents(source, target)
      await rmdir(source)
    } else {
      await rm(target, { recursive: true, force: true })
      await moveEntry(source, target)
    }
  }
}
