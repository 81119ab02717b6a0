/** Replaces an installer or the update tool of the installer framework. */
import { readFile } from 'node:fs/promises'
import path from 'node:path'
import { setTimeout } from 'node:timers/promises'

import { placeProgram } from '../place-program.ts'

export const placeRecordingProgram = (file: string): Promise<void> =>
  placeProgram(file, path.join(import.meta.dirname, 'record-run.ts'), file)

/** Returns the arguments of the latest run. Waits for it, because the hub does not wait for these programs. */
export async function recordedArguments(file: string): Promise<string[]> {
  for (let attempt = 0; attempt < 500; attempt++) {
    const record = await readFile(`${file}.run`, 'utf8').catch(() => null)
    if (record !== null) return JSON.parse(record) as string[]
    await setTimeout(10)
  }
  throw new Error(`${file} was not run`)
}
