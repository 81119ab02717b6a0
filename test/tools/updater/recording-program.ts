/** Stands in for an installer or the installer framework's update tool. Not for Windows. */
import { chmod, mkdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { setTimeout } from 'node:timers/promises'

/** Each run is kept as a whole: its file appears under its final name only once it is written. */
export const RECORDING_PROGRAM = `#!/bin/sh
printf '%s\\n' "$@" > "$0.run.$$"
mv "$0.run.$$" "$0.run"
`

export async function placeRecordingProgram(file: string): Promise<void> {
  await mkdir(path.dirname(file), { recursive: true })
  await writeFile(file, RECORDING_PROGRAM)
  await chmod(file, 0o755)
}

/** The arguments of the latest run. Waits for one, as the hub doesn't wait for these programs. */
export async function argumentsOf(file: string): Promise<string[]> {
  for (let attempt = 0; attempt < 500; attempt++) {
    const record = await readFile(`${file}.run`, 'utf8').catch(() => null)
    if (record !== null) return record.split('\n').slice(0, -1)
    await setTimeout(10)
  }
  throw new Error(`${file} was not run`)
}
