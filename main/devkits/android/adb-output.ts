/** Reads what adb prints. */
import { ADBDevicesStatus } from '../../../shared/devkits/android/records.ts'
import type {
  ADBDevicesDetailed,
  ADBShellInformationDevice,
} from '../../../shared/devkits/android/records.ts'
import { isKeyOfEnum } from '../../../shared/core/enum.ts'

/** Returns the words of each line below the heading. Only CR LF ends a line. */
export const readTable = (output: string): string[][] =>
  output
    .trim()
    .split('\r\n')
    .slice(1)
    .map((line) => line.trim().split(/\s+/))

/** "model:SM_G973F" gives "SM_G973F". */
const valueOf = (word: string | undefined): string | undefined => word?.split(':')[1]

function readDevice([serialNumber, status, ...words]: string[]): ADBDevicesDetailed | null {
  if (serialNumber === undefined || !isKeyOfEnum(status, ADBDevicesStatus)) return null
  const values = words.map(valueOf)
  // adb has no details of a device that has not authorised this machine.
  const [product, model, device, transportId] =
    status === ADBDevicesStatus.unauthorized ? ['', '', '', values[0]] : values
  const isComplete = [product, model, device, transportId].every((value) => value !== undefined)
  return isComplete
    ? ({ serialNumber, status, product, model, device, transportId } as ADBDevicesDetailed)
    : null
}

export const readDevices = (output: string): ADBDevicesDetailed[] =>
  readTable(output)
    .map(readDevice)
    .filter((device) => device !== null)

/** "1000K" gives 1,024,000 bytes. */
function readSize(word: string | undefined): number | null {
  const bytes = word === undefined ? NaN : Number(word.slice(0, -1)) * 1024
  return Number.isFinite(bytes) ? bytes : null
}

type Storage = Pick<ADBShellInformationDevice, 'freeSizeStorage' | 'totalSizeStorage'>

/** Reads lines such as "Data-Free: 1000K / 4000K total = 25% free". The last one counts. */
export function readStorage(diskstats: string): Storage {
  const line = readTable(diskstats).findLast(([label]) => label === 'Data-Free:')
  return { freeSizeStorage: readSize(line?.[1]), totalSizeStorage: readSize(line?.[3]) }
}
