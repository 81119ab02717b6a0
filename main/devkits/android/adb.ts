/** The operations of adb, for devices that are attached to this machine. */
import { AdbDevicesUnknownError, AdbShellUnknownError } from '../../../shared/devkits/android/errors.ts'
import type {
  ADBDevicesDetailed,
  ADBShellInformationDevice,
} from '../../../shared/devkits/android/records.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, left, mapLeft, mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { askTool } from '../tools/run-tool.ts'
import type { UntilStop } from '../tools/until-stop.ts'
import { readDevices, readStorage } from './adb-output.ts'
import { adbPath } from './android-sdk.ts'

type Ask = (...args: string[]) => ReturnType<typeof askTool>

async function listDetail(
  ask: Ask,
): Promise<Result<ErrorRecord<'AdbDevicesUnknownError'>, ADBDevicesDetailed[]>> {
  const run = mapLeft(await ask('devices', '-l'), AdbDevicesUnknownError.make)
  return mapRight(run, ({ stdout }) => readDevices(stdout))
}

const QUESTIONS = [
  ['dumpsys', 'diskstats'],
  ['getprop', 'ro.product.cpu.abi'],
  ['getprop', 'ro.build.version.release'],
  ['getprop', 'ro.build.version.sdk'],
] as const

async function informationDevice(
  ask: Ask,
  serialNumber: string,
): Promise<Result<ErrorRecord<'AdbShellUnknownError'>, ADBShellInformationDevice>> {
  const answers: string[] = []
  for (const question of QUESTIONS) {
    const run = await ask('-s', serialNumber, 'shell', ...question)
    if (isLeft(run)) return left(AdbShellUnknownError.make(run.left))
    answers.push(run.right.stdout)
  }
  const [diskstats = '', ...properties] = answers
  const [architecture = '', androidVersion = '', apiLevelSDK = ''] = properties.map((answer) => answer.trim())
  return right({ serialNumber, architecture, androidVersion, apiLevelSDK, ...readStorage(diskstats) })
}

export function makeAdb(sdkDir: string, until: UntilStop) {
  // The server that adb starts for itself serves other programs too, and must outlive the hub.
  const ask: Ask = (...args) => askTool(adbPath(sdkDir), args, { detached: true, until })
  return {
    listDevices: () => listDetail(ask),
    informationDevice: ({ serialNumber }: { serialNumber: string }) => informationDevice(ask, serialNumber),
  }
}
