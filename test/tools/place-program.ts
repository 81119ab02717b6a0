/** Creates programs for tests. Each one runs a script, but is a file that the system can start, also on Windows. */
import { readFileSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { isWindows } from '../test-platform.ts'

/** Older versions of Node need the option to run TypeScript, and print a warning about it. */
const NODE = [process.execPath, '--disable-warning=ExperimentalWarning', '--experimental-strip-types']

/**
 * Returns the content of a program that runs a script. The script gets `firstArguments` before the arguments of the
 * call.
 */
export function makeProgram(script: string, ...firstArguments: readonly string[]): Buffer {
  const words = [...NODE, script, ...firstArguments]
  if (!isWindows) return Buffer.from(`#!/bin/sh\nexec ${words.map((word) => `"${word}"`).join(' ')} "$@"\n`)
  const program = readFileSync(path.join(import.meta.dirname, 'windows/stand-in.exe'))
  // Before a quote, Windows treats two backslashes as one, so they must be doubled.
  const quoted = words.map((word) => `"${word.replace(/(\\*)"/g, '$1$1\\"')}"`)
  const text = Buffer.from(quoted.join(' '))
  const length = Buffer.alloc(4)
  length.writeUInt32LE(text.length)
  return Buffer.concat([program, text, length])
}

/** On Windows the hub finds "adb" only as "adb.exe". */
const fileOf = (program: string) => (isWindows && path.extname(program) === '' ? `${program}.exe` : program)

/** Puts such a program at the path where the hub expects it. */
export async function placeProgram(
  program: string,
  script: string,
  ...firstArguments: readonly string[]
): Promise<void> {
  await mkdir(path.dirname(program), { recursive: true })
  await writeFile(fileOf(program), makeProgram(script, ...firstArguments), { mode: 0o755 })
}

/** For a program that only one test needs. Its script is written beside it. */
export async function writeProgram(program: string, source: string): Promise<void> {
  const script = `${program}.mjs`
  await mkdir(path.dirname(program), { recursive: true })
  await writeFile(script, source)
  await placeProgram(program, script)
}
