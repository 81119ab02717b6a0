/*
 * Fills a folder with three command-line programs that share one script, and plugs the sample
 * consoles into that same folder.
 */
import path from 'node:path'

import { plug } from '../devkits/desk.ts'
import { placeProgram } from '../place-program.ts'
import type { SampleXbox } from './game-dk.ts'

/**
 * The second console leaves out `isDefault` and `apps`, so both kinds of entry occur.
 */
export const SAMPLE_XBOXES: readonly SampleXbox[] = [
  {
    address: '10.20.0.51',
    name: 'SERIES-QA',
    titleAddress: '10.20.0.151',
    osVersion: '10.0.26100.4061',
    consoleType: 'ScarlettDevkit',
    isDefault: true,
    apps: [{ name: 'Harbor', version: '2.4.0.0', isRunning: true }],
  },
  {
    address: '10.20.0.52',
    name: 'ONE-X-STAGE',
    titleAddress: '10.20.0.152',
    osVersion: '10.0.25398.4909',
    consoleType: 'XboxOneXDevkit',
  },
]

/** Creates a GDK with the stand-ins and some devkits. */
export async function placeGameDK(gamedkDir: string): Promise<void> {
  const script = path.join(import.meta.dirname, 'game-dk.ts')
  // Each name gives a file, such as `bin/xbapp.exe`, and is also passed on as the last argument.
  const tools = ['xbapp', 'xbconnect', 'xbDiagInfo']
  // Nothing here runs in a set order, and the first failure rejects while other placements may
  // still be writing.
  await Promise.all([
    ...tools.map((tool) => placeProgram(path.join(gamedkDir, 'bin', `${tool}.exe`), script, gamedkDir, tool)),
    ...SAMPLE_XBOXES.map((devkit) => plug(gamedkDir, devkit)),
  ])
}
