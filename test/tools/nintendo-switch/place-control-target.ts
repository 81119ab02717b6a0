import path from 'node:path'

import { plug } from '../devkits/desk.ts'
import { placeProgram } from '../place-program.ts'
import type { SampleSwitchDevkit } from './control-target.ts'

export const SAMPLE_SWITCH_DEVKITS: readonly SampleSwitchDevkit[] = [
  {
    address: '10.20.0.31',
    name: 'Lighthouse, by the window',
    serialNumber: 'XAL03100041217',
    firmware: '18.1.0-2.0',
    isRegistered: true,
    isDefault: true,
    holder: 'this machine',
  },
  {
    address: '10.20.0.32',
    name: 'Harbor',
    serialNumber: 'XAL03100041298',
    firmware: '17.5.3-1.0',
    isRegistered: true,
    holder: 'another machine',
  },
  {
    address: '10.20.0.35',
    name: 'New arrival',
    serialNumber: 'XAL03100050002',
    firmware: '18.1.0-2.0',
    isAsleep: true,
  },
]

/** Creates an SDK with the stand-in and some devkits. */
export async function placeNintendoSDK(sdkRoot: string): Promise<void> {
  const script = path.join(import.meta.dirname, 'control-target.ts')
  await placeProgram(path.join(sdkRoot, 'Tools/CommandLineTools/ControlTarget.exe'), script, sdkRoot)
  await Promise.all(SAMPLE_SWITCH_DEVKITS.map((devkit) => plug(sdkRoot, devkit)))
}
