import { existsSync } from 'node:fs'

import { renamePatiently } from './write-file.ts'

/**
 * Renames a file that can't be used and returns its new path, or null when the file is gone. The file is kept because
 * a newer hub may understand it, and support can look into it.
 */
export async function setAside(file: string): Promise<string | null> {
  if (!existsSync(file)) return null
  let aside = `${file}.aside`
  for (let copy = 2; existsSync(aside); copy++) aside = `${file}.aside-${copy}`
  await renamePatiently(file, aside)
  return aside
}
