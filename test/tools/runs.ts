/** Records how a stand-in was called. Only for tests, because command lines may contain tokens. */
import { existsSync } from 'node:fs'
import { appendFile, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

const fileOf = (home: string) => path.join(home, 'runs')

export const startRecording = (home: string): Promise<void> => writeFile(fileOf(home), '')

export async function recordRun(home: string, args: readonly string[]): Promise<void> {
  if (existsSync(fileOf(home))) await appendFile(fileOf(home), `${JSON.stringify(args)}\n`)
}

/** The arguments of every run so far. */
export async function readRuns(home: string): Promise<string[][]> {
  const lines = (await readFile(fileOf(home), 'utf8')).split('\n')
  return lines.filter((line) => line !== '').map((line) => JSON.parse(line) as string[])
}
