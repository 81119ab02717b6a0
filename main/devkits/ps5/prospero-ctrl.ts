/** The operations of "prospero-ctrl", which manages PS5 devkits. */
import { mapLeft, mapRight } from '../../../shared/core/result.ts'
import {
  ProsperoCtrlApplicationKillUnknownError,
  ProsperoCtrlApplicationListUnknownError,
  ProsperoCtrlPackageListUnknownError,
  ProsperoCtrlPowerOffUnknownError,
  ProsperoCtrlPowerOnUnknownError,
  ProsperoCtrlTargetAddUnknownError,
  ProsperoCtrlTargetDeleteUnknownError,
  ProsperoCtrlTargetDisconnectUnknownError,
  ProsperoCtrlTargetFindUnknownError,
  ProsperoCtrlTargetInfoUnknownError,
  ProsperoCtrlTargetListUnknownError,
  ProsperoCtrlTargetSetDefaultUnknownError,
} from '../../../shared/devkits/ps5/errors.ts'
import {
  PS5DeviceCodec,
  PS5DeviceInfoCodec,
  PS5RunningPackageCodec,
} from '../../../shared/devkits/ps5/records.ts'
import type { PS5Device, PS5DeviceInfo, PS5RunningPackage } from '../../../shared/devkits/ps5/records.ts'
import {
  flag,
  quotedName,
  readPackages,
  readRecords,
  strListToObjectList,
  strToStrList,
  word,
} from '../playstation/text-records.ts'
import { answerNothing, answerWith, checkExitCode } from '../playstation/tool-answers.ts'
import { askTool, tellTool } from '../tools/run-tool.ts'
import type { ToolOptions } from '../tools/run-tool.ts'
import { on } from './prospero-sdk.ts'

const deviceFields = {
  default: flag('Default'),
  hostName: word('HostName'),
  devkitName: quotedName('DevkitName'),
}

const readDevices = (output: string): PS5Device[] =>
  readRecords(strToStrList(output), PS5DeviceCodec, {
    ...deviceFields,
    macAddress: word('MacAddress'),
    availability: word('Availability'),
    connectionState: word('ConnectionState'),
    currentOwner: word('CurrentOwner'),
    displayPowerState: word('DisplayPowerState'),
  })

const readDeviceInfos = (output: string): PS5DeviceInfo[] =>
  readRecords(strToStrList(output), PS5DeviceInfoCodec, {
    ...deviceFields,
    macAddress: word('GameLanMacAddress'),
    sdkVersion: word('SdkVersion'),
  })

const readRunning = (output: string): PS5RunningPackage[] =>
  readRecords(strToStrList(output), PS5RunningPackageCodec, {
    id: word('Id'),
    titleId: word('TitleId'),
    name: word('Name'),
    PID: word('- PID'),
  })

const readHosts = (output: string): string[] =>
  strListToObjectList(strToStrList(output))
    .map((block) => block.get('Host') ?? '')
    .filter((host) => host !== '')

/** Without a target, the tool works with the default devkit. */
interface SomeTarget {
  target?: string | null
}
const onSome = ({ target }: SomeTarget): string[] => (target == null ? [] : [on(target)])

export function makeProsperoCtrl(tool: string, options: ToolOptions) {
  const run = (...args: string[]) => tellTool(tool, args, options)
  const check = async (...args: string[]) => checkExitCode(await run(...args))
  const ask = async (...args: string[]) => checkExitCode(await askTool(tool, args, options))
  /** For commands whose exit code means nothing. */
  const didStart = async (...args: string[]) => mapRight(await run(...args), () => null)

  const application = {
    list: async (where: SomeTarget) =>
      answerWith(
        await ask(...onSome(where), 'application', 'list'),
        ProsperoCtrlApplicationListUnknownError,
        readRunning,
      ),
    kill: async ({ application: id, ...where }: SomeTarget & { application: string }) =>
      mapLeft(
        await didStart(...onSome(where), 'application', 'kill', id),
        ProsperoCtrlApplicationKillUnknownError.make,
      ),
  }

  const power = {
    on: async (where: SomeTarget) =>
      mapLeft(await didStart(...onSome(where), 'power', 'on'), () =>
        ProsperoCtrlPowerOnUnknownError.make(null),
      ),
    off: async (where: SomeTarget) =>
      mapLeft(await didStart(...onSome(where), 'power', 'off'), () =>
        ProsperoCtrlPowerOffUnknownError.make(null),
      ),
  }

  const target = {
    list: async () =>
      answerWith(await ask('target', 'list'), ProsperoCtrlTargetListUnknownError, readDevices),
    info: async (host: string) =>
      answerWith(await ask('target', 'info', on(host)), ProsperoCtrlTargetInfoUnknownError, readDeviceInfos),
    add: async (hosts: readonly string[]) =>
      answerNothing(await check('target', 'add', ...hosts), ProsperoCtrlTargetAddUnknownError),
    delete: async (host: string) =>
      answerNothing(await check('target', 'delete', on(host)), ProsperoCtrlTargetDeleteUnknownError),
    setDefault: async (host: string) =>
      answerNothing(await check('target', 'set-default', host), ProsperoCtrlTargetSetDefaultUnknownError),
    disconnect: async (host: string) =>
      answerNothing(await check('target', 'disconnect', on(host)), ProsperoCtrlTargetDisconnectUnknownError),
    /** Returns what was found, whatever the exit code. */
    find: async () =>
      mapRight(
        mapLeft(await run('target', 'find'), () => ProsperoCtrlTargetFindUnknownError.make(null)),
        ({ stdout }) => readHosts(stdout),
      ),
  }

  const connection = {
    connect: async ({ hostName, force }: { hostName: string; force: boolean }) =>
      mapLeft(await didStart('target', 'connect', ...(force ? ['/force'] : []), on(hostName)), () => null),
  }

  return {
    application,
    connection,
    power,
    target,
    package: {
      list: async (where: SomeTarget) =>
        answerWith(
          await ask(...onSome(where), 'package', 'list'),
          ProsperoCtrlPackageListUnknownError,
          readPackages,
        ),
    },
  }
}
