import path from 'node:path'

import { plug } from '../devkits/desk.ts'
import { placeProgram } from '../place-program.ts'
import { THIS_MEMBER } from './console.ts'
import type { SamplePlayStation } from './console.ts'

/** Some of them are also registered in the sample studio, with the same addresses. */
export const SAMPLE_PS4_DEVKITS: readonly SamplePlayStation[] = [
  {
    address: '192.0.2.47',
    name: 'Second floor, old one',
    macAddress: '00-D9-D1-3A-07-41',
    sdkVersion: '11.508.051',
    isListed: true,
    isDefault: true,
    holder: THIS_MEMBER,
  },
  {
    address: '192.0.2.71',
    name: '',
    macAddress: '00-D9-D1-3A-12-C8',
    sdkVersion: '10.508.021',
    isListed: true,
    holder: 'mina@PAINTING-2',
  },
  {
    address: '192.0.2.72',
    name: 'Spare',
    macAddress: '00-D9-D1-3A-12-CF',
    sdkVersion: '11.508.051',
    isOff: true,
  },
]

export const SAMPLE_PS5_DEVKITS: readonly SamplePlayStation[] = [
  {
    address: '192.0.2.40',
    name: 'Test room, left',
    macAddress: '5C-84-3C-0B-61-10',
    sdkVersion: '10.00.00.40',
    isListed: true,
    isDefault: true,
    holder: THIS_MEMBER,
  },
  {
    address: '192.0.2.41',
    name: 'Test room, right',
    macAddress: '5C-84-3C-0B-61-1E',
    sdkVersion: '10.00.00.40',
    isListed: true,
    holder: 'mina@PAINTING-2',
  },
  {
    address: '192.0.2.42',
    name: 'Test room, window',
    macAddress: '5C-84-3C-0B-74-02',
    sdkVersion: '9.00.00.40',
    isListed: true,
    isOff: true,
  },
  {
    address: '192.0.2.45',
    name: 'Sound booth',
    macAddress: '5C-84-3C-0B-74-5A',
    sdkVersion: '10.00.00.40',
  },
]

interface Places {
  /** The folder for the SDKs of both consoles. */
  sdkDir: string
  /** The folder for the devkits. */
  home: string
}

async function placeTools(folder: string, script: string, { sdkDir, home }: Places): Promise<void> {
  const place = (part: string, tool: string) =>
    placeProgram(
      path.join(sdkDir, folder, 'Tools', part, 'bin', `${folder.toLowerCase()}-${tool}.exe`),
      path.join(import.meta.dirname, script),
      home,
      tool,
    )
  await Promise.all([
    place('Target Manager Server', 'ctrl'),
    place('Target Manager Server', 'run'),
    place('Publishing Tools', 'pub-cmd'),
  ])
}

/** Creates an SDK with the stand-ins, and some devkits. */
export async function placeOrbisSDK(places: Places): Promise<void> {
  await placeTools('Orbis', 'orbis.ts', places)
  await Promise.all(SAMPLE_PS4_DEVKITS.map((devkit) => plug(places.home, devkit)))
}

export async function placeProsperoSDK(places: Places): Promise<void> {
  await placeTools('Prospero', 'prospero.ts', places)
  await Promise.all(SAMPLE_PS5_DEVKITS.map((devkit) => plug(places.home, devkit)))
}
