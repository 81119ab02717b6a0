import { existsSync } from 'node:fs'

import { renamePatiently } from './write-file.ts'

/**
 * Gives a file that cannot be used a name of its own beside the old one, and tells that name. A newer hub may
 * understand it, and support can look into it. Null when the file has gone.
 */
export async function setAside(file: string): Promise<string | null> {
  if (!existsSync(file)) return null
  let aside = `${file}.aside`
  for (let copy = 2; existsSync(aside); copy++) aside = `${file}.aside-${copy}`
  await renamePatiently(file, aside)
  return aside
}
