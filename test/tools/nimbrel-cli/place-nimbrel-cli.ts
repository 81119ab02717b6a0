import path from 'node:path'

import { giveOrder } from '../orders.ts'
import type { ToolOrder } from '../orders.ts'
import { placeProgram } from '../place-program.ts'
import { readRuns, startRecording } from '../runs.ts'

/** Where the hub looks for the maker's tool on Windows, and with it on Linux; and on macOS. */
const PLACES = ['nimbrel-cli/NimbrelCLI.exe', 'nimbrel-cli-mac/NimbrelCLI']

/** Puts the stand-in into a "libs" folder. */
export async function placeNimbrelCLI(libsDir: string): Promise<void> {
  const script = path.join(import.meta.dirname, 'nimbrel-cli.ts')
  await Promise.all(PLACES.map((place) => placeProgram(path.join(libsDir, place), script, libsDir)))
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
  await startRecording(libsDir)
  return {
    libsDir,
    order: (order) => giveOrder(libsDir, order),
    runs: () => readRuns(libsDir),
  }
}
