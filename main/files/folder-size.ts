import { lstat } from 'node:fs/promises'
import path from 'node:path'

import { listFolder } from './list-folder.ts'

/**
 * A large folder has half a million files. Reading the sizes of all at once would block everything else that needs a
 * disk.
 */
const MEASURED_AT_ONCE = 16

/** Calls `onFile` for each file at any depth. A file that is deleted in the meantime counts as empty. */
async function measureFiles(folder: string, onFile: (bytes: number) => void): Promise<void> {
  const places = [{ place: folder, isFolder: true }]

  async function measure({ place, isFolder }: (typeof places)[number]): Promise<void> {
    if (!isFolder) {
      const facts = await lstat(place).catch(() => null)
      return onFile(facts?.size ?? 0)
    }
    const entries = await listFolder(place).catch((error: NodeJS.ErrnoException) => {
      if (error.code === 'ENOENT') return []
      throw error
    })
    for (const entry of entries) {
      if (!entry.isFile() && !entry.isDirectory()) continue
      places.push({ place: path.join(place, entry.name), isFolder: entry.isDirectory() })
    }
  }

  while (places.length > 0) await Promise.all(places.splice(-MEASURED_AT_ONCE).map(measure))
}

/** Returns the total size of all files at any depth. */
export async function measureFolder(folder: string): Promise<number> {
  let total = 0
  await measureFiles(folder, (bytes) => (total += bytes))
  return total
}

/** Returns the size of the largest file at any depth, as far as the folder can be read. */
export async function findLargestFile(folder: string): Promise<number> {
  let largest = 0
  await measureFiles(folder, (bytes) => (largest = Math.max(largest, bytes))).catch(() => {})
  return largest
}
