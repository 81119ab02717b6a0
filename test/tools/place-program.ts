import { chmod, mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'

/** Puts a script where the hub looks for a program. Its first arguments come before the hub's. Not for Windows. */
export async function placeProgram(
  program: string,
  script: string,
  ...firstArguments: readonly string[]
): Promise<void> {
  const words = [process.execPath, script, ...firstArguments].map((word) => `"${word}"`)
  await mkdir(path.dirname(program), { recursive: true })
  await writeFile(program, `#!/bin/sh\nexec ${words.join(' ')} "$@"\n`)
  await chmod(program, 0o755)
}
