import path from 'node:path'

import { giveOrder } from '../orders.ts'
import type { ToolOrder } from '../orders.ts'
import { placeProgram } from '../place-program.ts'
import { readRuns, startRecording } from '../runs.ts'

/** The hub expects the tool in the first place on Windows and Linux, and in the second on macOS. */
const PLACES = ['nimbrel-cli/NimbrelCLI.exe', 'nimbrel-cli-mac/NimbrelCLI']

/** Puts the stand-in into a "libs" folder. */
export async function placeNimbrelCLI(libsDir: string): Promise<void> {
  const script = path.join(import.meta.dirname, 'nimbrel-cli.ts')
  await Promise.all(PLACES.map((place) => placeProgram(path.join(libsDir, place), script, libsDir)))
}

export interface FakeTool {
  readonly libsDir: string
  /** Makes the next run of the order's command fail or wait. */
  order(order: ToolOrder): Promise<void>
  /** The arguments of every run so far. */
  runs(): Promise<string[][]>
}

/** Creates the stand-in for a test, which can give it orders and read how it was called. */
export async function makeFakeTool(libsDir: string): Promise<FakeTool> {
  await placeNimbrelCLI(libsDir)
  await startRecording(libsDir)
  return {
    libsDir,
    order: (order) => giveOrder(libsDir, order),
    runs: () => readRuns(libsDir),
  }
}
