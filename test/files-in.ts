/** Lists the files below a folder, with "/" also on Windows, as builds do. Returns nothing for a missing folder. */
import { existsSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import path from 'node:path'

const listAll = (folder: string) =>
  existsSync(folder) ? readdir(folder, { recursive: true, withFileTypes: true }) : []

const namesOf = (folder: string, entries: Awaited<ReturnType<typeof listAll>>): string[] =>
  entries
    .map((entry) => path.relative(folder, path.join(entry.parentPath, entry.name)).replaceAll(path.sep, '/'))
    .toSorted()

export async function filesIn(folder: string): Promise<string[]> {
  const entries = await listAll(folder)
  return namesOf(
    folder,
    entries.filter((entry) => !entry.isDirectory()),
  )
}

export const filesAndFoldersIn = async (folder: string): Promise<string[]> =>
  namesOf(folder, await listAll(folder))
