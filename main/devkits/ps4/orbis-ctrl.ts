/** The operations of "orbis-ctrl", which manages the PS4 devkits that this machine knows. */
import { isLeft, mapLeft, mapRight, right } from '../../../shared/core/result.ts'
import {
  OrbisCtrlGetAppListUnknownError,
  OrbisCtrlPackageListUnknownError,
  OrbisCtrlPkillUnknownError,
  OrbisCtrlTargetAddUnknownError,
  OrbisCtrlTargetDeleteUnknownError,
  OrbisCtrlTargetInfoUnknownError,
  OrbisCtrlTargetListUnknownError,
  OrbisCtrlTargetSetDefaultUnknownError,
} from '../../../shared/devkits/ps4/errors.ts'
import {
  PS4DeviceCodec,
  PS4DeviceInfoCodec,
  PS4PackageRunningCodec,
} from '../../../shared/devkits/ps4/records.ts'
import type { PS4Device, PS4DeviceInfo, PS4PackageRunning } from '../../../shared/devkits/ps4/records.ts'
import {
  flag,
  readPackages,
  readRecords,
  strToStrList,
  word,
  wordIfKnown,
} from '../playstation/text-records.ts'
import { answerNothing, answerWith, checkExitCode } from '../playstation/tool-answers.ts'
import type { CheckedRun, ToolRun } from '../playstation/tool-answers.ts'
import { askTool, tellTool } from '../tools/run-tool.ts'
import type { ToolOptions } from '../tools/run-tool.ts'

const deviceFields = {
  default: flag('Default'),
  name: wordIfKnown('Name'),
  macAddress: word('MacAddress'),
  powerStatus: word('PowerStatus'),
  connectionInfo: wordIfKnown('ConnectionInfo'),
}

const readDevices = (output: string): PS4Device[] =>
  readRecords(strToStrList(output), PS4DeviceCodec, { ...deviceFields, host: word('Host') })

/** The first block is a heading. */
const readDeviceInfos = (output: string): PS4DeviceInfo[] =>
  readRecords(strToStrList(output).slice(1), PS4DeviceInfoCodec, {
    ...deviceFields,
    host: word('HostName'),
    connectionState: word('ConnectionState'),
    sdkVersion: word('SdkVersion'),
  })

const readRunning = (output: string): PS4PackageRunning[] =>
  readRecords(strToStrList(output), PS4PackageRunningCodec, {
    appId: word('AppId'),
    titleId: word('TitleId'),
    name: word('Name'),
    state: word('State'),
    PID: word('- PID'),
  })

/** The tool exits with -1, which Windows reports as an unsigned number. */
const NO_DEVKITS_CODES: readonly (number | null)[] = [-1, 4_294_967_295]

/** The tool fails if there are no devkits, which is an empty list and no error. */
export function checkListing(run: ToolRun): CheckedRun {
  if (isLeft(run)) return run
  const { exitCode, stderr } = run.right
  const hasNone = NO_DEVKITS_CODES.includes(exitCode) && stderr.toLowerCase().includes('no devkits')
  return hasNone ? right({ exitCode, stderr, stdout: '' }) : checkExitCode(run)
}

export function makeOrbisCtrl(tool: string, options: ToolOptions) {
  const check = async (...args: string[]) => checkExitCode(await tellTool(tool, args, options))
  const ask = (...args: string[]) => askTool(tool, args, options)
  return {
    connect: (host: string) => check('connect', host),
    forceDisconnect: (host: string) => check('force-disconnect', host),
    on: (host: string) => check('on', host),
    add: async (hosts: readonly string[]) =>
      answerNothing(await check('add', ...hosts), OrbisCtrlTargetAddUnknownError),
    delete: async (hosts: readonly string[]) =>
      answerNothing(await check('delete', ...hosts), OrbisCtrlTargetDeleteUnknownError),
    setDefault: async (host: string) =>
      answerNothing(await check('default', host), OrbisCtrlTargetSetDefaultUnknownError),
    list: async () =>
      answerWith(checkListing(await ask('list')), OrbisCtrlTargetListUnknownError, readDevices),
    info: async () =>
      answerWith(checkListing(await ask('info', '*')), OrbisCtrlTargetInfoUnknownError, readDeviceInfos),
    getAppList: async () =>
      answerWith(checkListing(await ask('get-app-list')), OrbisCtrlGetAppListUnknownError, readRunning),
    pkgList: async ({ target }: { target?: string | null }) =>
      answerWith(
        checkExitCode(await ask('pkg-list', ...(target == null ? [] : [target]))),
        OrbisCtrlPackageListUnknownError,
        readPackages,
      ),
    pkill: async (processId: string) =>
      mapRight(
        mapLeft(await check('pkill', processId), () => OrbisCtrlPkillUnknownError.make(null)),
        () => null,
      ),
  }
}
