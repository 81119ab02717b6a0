/** The devkits to which a track's new builds can be deployed automatically, for each platform. */
import type { PS4InstallCommand } from '../../../shared/devkits/ps4/records.ts'
import { IosManagerProxy, PS4Proxy, PS5Proxy, XboxProxy } from '../../foundation/proxies/proxies.ts'
import type { Tools } from '../kit/tools.ts'
import { labelOfDevice, useIosDevices } from '../ios/devices.ts'
import type { ConsoleDevkits } from '../playstation/devkits.ts'
import { usePS4Devkits, usePS4Tools } from '../ps4/devkits.ts'
import { usePS5Devkits, usePS5Tools } from '../ps5/devkits.ts'
import { queryAppStateByAddress } from '../xbox/builds.ts'
import { useXboxDevkits, useXboxTools } from '../xbox/devkits.ts'
import type { XboxType } from '../xbox/devkits.ts'

export interface Receiver {
  address: string
  /** Empty for devkits that are known by their address. */
  name: string
}

/** A build that should be deployed to a receiver. */
export interface Parcel {
  to: Receiver
  folder: string
  gameName: string
  /** The name under which members know the build. */
  label: string
  trackId: string
  isPlayed: boolean
  findLaunchArgument(): Promise<string>
}

export interface Receivers {
  phase: Tools<unknown>['phase']
  /** Undefined until the devkits have been listed. */
  list: readonly Receiver[] | undefined
  bring(parcel: Parcel): Promise<unknown>
}

interface ConsoleWays {
  useTools(): Tools<unknown>
  useDevkits(): ConsoleDevkits
  /** The PS5's installer also takes other fields, but they are all optional. */
  installer: { enqueue(command: PS4InstallCommand): Promise<unknown> }
}

const consoleReceivers = ({ useTools, useDevkits, installer }: ConsoleWays) =>
  function useConsoleReceivers(): Receivers {
    const { phase } = useTools()
    const { list, look, add, connect } = useDevkits()
    return {
      phase,
      list: list?.map(({ address }) => ({ address, name: '' })),
      async bring({ to: { address }, folder, gameName, trackId, isPlayed, findLaunchArgument }) {
        if ((await look(address)) === undefined) await add([address])
        const devkit = await look(address)
        // Only if the devkit is not connected, since connecting by force would end an install that runs there.
        if (devkit && devkit.connection !== 'connected') await connect(address, true)
        await installer.enqueue({
          hostName: address,
          appDirectory: folder,
          additionalData: { gameName, trackId },
          automationOption: isPlayed
            ? { withLaunch: true, launchArgument: await findLaunchArgument() }
            : { withLaunch: false },
        })
      },
    }
  }

const xboxReceivers = (type: XboxType) =>
  function useXboxReceivers(): Receivers {
    const { phase } = useXboxTools()
    const ofType = useXboxDevkits().list?.filter((devkit) => devkit.type === type)
    return {
      phase,
      list: ofType?.map(({ address }) => ({ address, name: '' })),
      async bring({ to: { address: deviceAddress }, folder: appDirectory, gameName, findLaunchArgument }) {
        const { versionLower, packageFullName } = await queryAppStateByAddress({
          deviceAddress,
          appDirectory,
        })
        await XboxProxy.xboxInstaller.enqueueInstallation({
          appDirectory,
          deviceAddress,
          versionLower,
          packageFullName,
          launchArgument: await findLaunchArgument(),
          deploymentName: gameName,
        })
      },
    }
  }

function useIosReceivers(): Receivers {
  const { data, failure } = useIosDevices(true)
  return {
    phase: 'ready',
    list:
      data?.map((device) => ({ address: device.deviceId, name: labelOfDevice(device) })) ?? (failure && []),
    bring: ({ to, folder, label }) =>
      IosManagerProxy.installer.enqueue({
        deviceId: to.address,
        deviceName: to.name,
        appPath: folder,
        deploymentName: label,
      }),
  }
}

/** By the platform of the track's builds. Automatic deploys to Switch devkits are not supported. */
export const receiversOf: { readonly [platformName: string]: (() => Receivers) | undefined } = {
  ps4: consoleReceivers({
    useTools: usePS4Tools,
    useDevkits: usePS4Devkits,
    installer: PS4Proxy.installer,
  }),
  ps5: consoleReceivers({
    useTools: usePS5Tools,
    useDevkits: usePS5Devkits,
    installer: PS5Proxy.installer,
  }),
  xboxonegdk: xboxReceivers('xboxonegdk'),
  xsx: xboxReceivers('xsx'),
  ios: useIosReceivers,
}
