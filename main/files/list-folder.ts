import { lstat, readdir } from 'node:fs/promises'
import path from 'node:path'

export interface FolderEntry {
  name: string
  isFile(): boolean
  isDirectory(): boolean
}

/** What lies in a folder. A link is neither a file nor a folder. */
export async function listFolder(folder: string): Promise<FolderEntry[]> {
  const entries = await readdir(folder, { withFileTypes: true })
  return Promise.all(entries.map(async (entry) => (entry.isSymbolicLink() ? lookAt(folder, entry) : entry)))
}

/** Windows calls all that OneDrive keeps a link as long as nobody looks at it closely. */
async function lookAt(folder: string, entry: FolderEntry): Promise<FolderEntry> {
  const facts = await lstat(path.join(folder, entry.name)).catch(() => entry)
  return { name: entry.name, isFile: () => facts.isFile(), isDirectory: () => facts.isDirectory() }
}
