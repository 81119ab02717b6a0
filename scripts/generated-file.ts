/** Generated files that are committed, so that a new checkout works at once. */
import { readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

const root = path.join(import.meta.dirname, '..')

/** Writes the file if it is out of date. With `--check`, only reports it and fails. */
export async function keepUpToDate(name: string, content: string): Promise<void> {
  const file = path.join(root, name)
  if (content === (await readFile(file, 'utf8').catch(() => ''))) return
  const isCheck = process.argv.includes('--check')
  console.log(`${name} ${isCheck ? 'is out of date' : 'written'}`)
  if (isCheck) process.exitCode = 1
  else await writeFile(file, content)
}
