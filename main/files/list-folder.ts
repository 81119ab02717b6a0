import { lstat, readdir } from 'node:fs/promises'
import path from 'node:path'

export interface FolderEntry {
  name: string
  isFile(): boolean
  isDirectory(): boolean
}

/** Lists the content of a folder. A link counts neither as a file nor as a folder. */
export async function listFolder(folder: string): Promise<FolderEntry[]> {
  const entries = await readdir(folder, { withFileTypes: true })
  return Promise.all(entries.map(async (entry) => (entry.isSymbolicLink() ? lookAt(folder, entry) : entry)))
}

/** In folders that OneDrive syncs, `readdir` on Windows lists every file and folder as a link. `lstat` knows better. */
async function lookAt(folder: string, entry: FolderEntry): Promise<FolderEntry> {
  const facts = await lstat(path.join(folder, entry.name)).catch(() => entry)
  return { name: entry.name, isFile: () => facts.isFile(), isDirectory: () => facts.isDirectory() }
}
