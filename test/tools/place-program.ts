/** Programs for tests: each is a script of ours in a file that the system starts, wherever the tests run. */
import { readFileSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { isWindows } from '../test-platform.ts'

/** An older Node reads TypeScript only when it is told to, and says that it is not used to it. */
const NODE = [process.execPath, '--disable-warning=ExperimentalWarning', '--experimental-strip-types']

/** The content of a program that runs a script. Its first arguments come before those of the call. */
export function makeProgram(script: string, ...firstArguments: readonly string[]): Buffer {
  const words = [...NODE, script, ...firstArguments]
  if (!isWindows) return Buffer.from(`#!/bin/sh\nexec ${words.map((word) => `"${word}"`).join(' ')} "$@"\n`)
  const program = readFileSync(path.join(import.meta.dirname, 'windows/stand-in.exe'))
  // Where a quote follows, each backslash before it counts as one of two.
  const quoted = words.map((word) => `"${word.replace(/(\\*)"/g, '$1$1\\"')}"`)
  const text = Buffer.from(quoted.join(' '))
  const length = Buffer.alloc(4)
  length.writeUInt32LE(text.length)
  return Buffer.concat([program, text, length])
}

/** What the hub calls "adb" is "adb.exe" on Windows. */
const fileOf = (program: string) => (isWindows && path.extname(program) === '' ? `${program}.exe` : program)

/** Puts such a program where the hub looks for one. */
export async function placeProgram(
  program: string,
  script: string,
  ...firstArguments: readonly string[]
): Promise<void> {
  await mkdir(path.dirname(program), { recursive: true })
  await writeFile(fileOf(program), makeProgram(script, ...firstArguments), { mode: 0o755 })
}

/** A program for one test alone. Its script lies beside it. */
export async function writeProgram(program: string, source: string): Promise<void> {
  const script = `${program}.mjs`
  await mkdir(path.dirname(program), { recursive: true })
  await writeFile(script, source)
  await placeProgram(program, script)
}
