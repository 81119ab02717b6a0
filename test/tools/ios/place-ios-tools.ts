import path from 'node:path'

import { plug } from '../devkits/desk.ts'
import { placeProgram } from '../place-program.ts'
import type { SampleIosDevice } from './ios-tools.ts'

export const SAMPLE_IOS_DEVICES: readonly SampleIosDevice[] = [
  { address: '00008110-000A2D3C1E90801E', name: 'QA phone 2' },
  { address: '00008120-001E7D403CE2201E', name: "Mai's iPad" },
]

/** Puts the stand-ins into a "libs" folder, and creates some devices in `home`. */
export async function placeIosTools({ libsDir, home }: { libsDir: string; home: string }): Promise<void> {
  const script = path.join(import.meta.dirname, 'ios-tools.ts')
  const tools = ['idevice_id', 'idevicename', 'ideviceinstaller']
  await Promise.all([
    ...tools.map((tool) => placeProgram(path.join(libsDir, 'iOS-cli', tool), script, home, tool)),
    ...SAMPLE_IOS_DEVICES.map((device) => plug(home, device)),
  ])
}
