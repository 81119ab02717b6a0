/** Sets up the installs and launches of one console. */
import type { InstallationAutomation, InstallerChannels } from '../../../shared/devkits/installer.ts'
import type { LauncherChannels } from '../../../shared/devkits/playstation/launcher.ts'
import { isSameDeploy } from '../../../shared/devkits/playstation/records.ts'
import type { DeployPlace } from '../../../shared/devkits/playstation/records.ts'
import type { Hub } from '../../frame/hub.ts'
import { sessionManager, whenSomebodyElseComes } from '../../frame/session/session.ts'
import { startInstaller } from '../installer/installer.ts'
import type { Installer } from '../installer/installer.ts'
import type { InstallSteps } from '../installer/install-steps.ts'
import { playStationInstallSteps } from './install-steps.ts'
import { makeLauncher } from './launcher.ts'
import type { Launcher } from './launcher.ts'
import type { ConsoleSDK } from './sdk.ts'

interface ConsoleInstallCommand extends DeployPlace {
  additionalData: { gameName: string; trackId?: string | undefined }
  automationOption?: InstallationAutomation
}

/** When the hub quits, this launcher ends its game, which the hub would not know about after a restart. */
function makeHubLauncher({ machine, onStop }: Hub, sdk: ConsoleSDK): Launcher {
  const launcher = makeLauncher(sdk, machine.clock)
  onStop(launcher.stop)
  return launcher
}

/**
 * The launcher that the pages use. If another member signs in while a game runs, the end of that game is not
 * published.
 */
function startLauncher(hub: Hub, channels: LauncherChannels, sdk: ConsoleSDK): Launcher {
  const { bridge } = hub
  const launcher = makeHubLauncher(hub, sdk)
  const { events, getStatus, launch, cancel } = launcher
  bridge.bindEndpoints(channels, { getStatus, launch, cancel })
  let isForgotten = false
  whenSomebodyElseComes(hub.use(sessionManager), () => (isForgotten = getStatus() !== null))
  const exit = bridge.makePublisher(channels.onExit)
  const error = bridge.makePublisher(channels.onError)
  events.subscribe('exit', (end) => isForgotten || exit.sendToAll(end))
  events.subscribe('error', (failure) => isForgotten || error.sendToAll(failure))
  events.subscribe('statusChanged', (status) => (isForgotten &&= status !== null))
  events.subscribe('statusChanged', bridge.makePublisher(channels.onStatusChanged).sendToAll)
  return launcher
}

interface ConsoleOptions<Command, Message> {
  sdk: ConsoleSDK
  /** Connects this machine to a devkit, even if another member uses it. */
  takeDevkit(hostName: string): Promise<unknown>
  readOutput?: InstallSteps<Command, Message>['readOutput']
}

export function startConsole<Command extends ConsoleInstallCommand, Message extends { type: string } = never>(
  hub: Hub,
  channels: { installer: InstallerChannels<Command, Message>; launcher: LauncherChannels },
  { sdk, takeDevkit, readOutput }: ConsoleOptions<Command, Message>,
): Installer<Command, Message> {
  const installer = startInstaller(hub, channels.installer, {
    equal: isSameDeploy,
    steps: playStationInstallSteps(sdk, readOutput),
  })
  const pagesLauncher = startLauncher(hub, channels.launcher, sdk)
  // Games that start after an install have a launcher for each devkit, so that they can run side by side.
  const launchers = new Map<string, Launcher>()
  function findLauncher(hostName: string): Launcher {
    const launcher = launchers.get(hostName) ?? makeHubLauncher(hub, sdk)
    launchers.set(hostName, launcher)
    return launcher
  }

  /** Stops the game that still runs on the devkit, since the member may not be there to stop it. */
  async function freeDevkit(install: Command): Promise<void> {
    const { hostName } = install
    for (const launcher of [pagesLauncher, findLauncher(hostName)])
      if (launcher.getStatus()?.hostName === hostName) await launcher.endNow()
    const isNextOnItsWay = installer.queue
      .getReadonlyQueue()
      .some((other) => other !== install && other.hostName === hostName)
    // Taking the devkit would break an install that is running on it.
    if (!isNextOnItsWay) await takeDevkit(hostName)
  }

  const tellExit = hub.bridge.makePublisher(channels.launcher.onExit).sendToAll
  async function playInstalled(install: Command, launchArgument: string | undefined): Promise<void> {
    const { hostName, appDirectory, additionalData } = install
    const command = {
      hostName,
      appDirectory,
      additionalData,
      ...(launchArgument !== undefined && { launchArgument }),
    }
    // Among the builds that start after their install, only automatic deploys have a track id.
    if (additionalData.trackId !== undefined) await freeDevkit(install)
    const launcher = findLauncher(hostName)
    // A busy launcher silently drops further commands.
    if (launcher.getStatus()) {
      tellExit({ command, message: sdk.launchExits.targetInUse.make(null), stdout: '' })
    } else await launcher.launch(command)
  }
  installer.runner?.events.subscribe('message', ({ command, body }) => {
    const option = command.automationOption
    if (body.type === 'install-success' && option?.withLaunch)
      void playInstalled(command, option.launchArgument)
  })
  return installer
}
