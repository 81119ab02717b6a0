import { chmod, mkdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { giveOrder } from './orders.ts'
import type { ToolOrder } from './orders.ts'

/** Where the hub looks for the maker's tool on Windows, and with it on Linux; and on macOS. */
const PLACES = ['nimbrel-cli/NimbrelCLI.exe', 'nimbrel-cli-mac/NimbrelCLI']

/** Puts the stand-in into a "libs" folder. Not for Windows. */
export async function placeNimbrelCLI(libsDir: string): Promise<void> {
  const script = path.join(import.meta.dirname, 'nimbrel-cli.ts')
  for (const place of PLACES) {
    const program = path.join(libsDir, place)
    await mkdir(path.dirname(program), { recursive: true })
    await writeFile(program, `#!/bin/sh\nexec "${process.execPath}" "${script}" "${libsDir}" "$@"\n`)
    await chmod(program, 0o755)
  }
}

export interface FakeTool {
  readonly libsDir: string
  /** What the next run of the order's command does wrong. */
  order(order: ToolOrder): Promise<void>
  /** The arguments of every run so far. */
  runs(): Promise<string[][]>
}

/** The stand-in for a test, which can give it orders and see how it was called. */
export async function makeFakeTool(libsDir: string): Promise<FakeTool> {
  await placeNimbrelCLI(libsDir)
  const runs = path.join(libsDir, 'runs')
  await writeFile(runs, '')
  return {
    libsDir,
    order: (order) => giveOrder(libsDir, order),
    runs: async () =>
      (await readFile(runs, 'utf8'))
        .split('\n')
        .filter((line) => line !== '')
        .map((line) => JSON.parse(line) as string[]),
  }
}
