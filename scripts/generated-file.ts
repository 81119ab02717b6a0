/** Files that follow from others and are kept beside them, so that nobody has to make them first. */
import { readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

const root = path.join(import.meta.dirname, '..')

/** Writes the file again where it is out of date. With `--check` it only says so, and the program fails. */
export async function keepUpToDate(name: string, content: string): Promise<void> {
  const file = path.join(root, name)
  if (content === (await readFile(file, 'utf8').catch(() => ''))) return
  const isCheck = process.argv.includes('--check')
  console.log(`${name} ${isCheck ? 'is out of date' : 'written'}`)
  if (isCheck) process.exitCode = 1
  else await writeFile(file, content)
}
