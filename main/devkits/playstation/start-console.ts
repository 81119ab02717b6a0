/** The installs and the launches of one console. */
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
  additionalData: { gameName: string }
  automationOption?: InstallationAutomation
}

/** None of its games outlives the hub, which would know nothing of them at its next start. */
function makeHubLauncher({ machine, onStop }: Hub, sdk: ConsoleSDK): Launcher {
  const launcher = makeLauncher(sdk, machine.clock)
  onStop(launcher.stop)
  return launcher
}

/** The launcher that the pages use. Of a game that the member before has started, the next one hears no end. */
export function startLauncher(hub: Hub, channels: LauncherChannels, sdk: ConsoleSDK): void {
  const { bridge } = hub
  const { events, getStatus, launch, cancel } = makeHubLauncher(hub, sdk)
  bridge.bindEndpoints(channels, { getStatus, launch, cancel })
  let isForgotten = false
  whenSomebodyElseComes(hub.use(sessionManager), () => (isForgotten = getStatus() !== null))
  const exit = bridge.makePublisher(channels.onExit)
  const error = bridge.makePublisher(channels.onError)
  events.subscribe('exit', (end) => isForgotten || exit.sendToAll(end))
  events.subscribe('error', (failure) => isForgotten || error.sendToAll(failure))
  events.subscribe('statusChanged', (status) => (isForgotten &&= status !== null))
  events.subscribe('statusChanged', bridge.makePublisher(channels.onStatusChanged).sendToAll)
}

export function startInstalls<
  Command extends ConsoleInstallCommand,
  Message extends { type: string } = never,
>(
  hub: Hub,
  channels: { installer: InstallerChannels<Command, Message>; launcher: LauncherChannels },
  sdk: ConsoleSDK,
  readOutput?: InstallSteps<Command, Message>['readOutput'],
): Installer<Command, Message> {
  const installer = startInstaller(hub, channels.installer, {
    equal: isSameDeploy,
    steps: playStationInstallSteps(sdk, readOutput),
  })
  // Of their own, one for each devkit: what runs elsewhere goes on beside it, and the pages don't hear of these games.
  const launchers = new Map<string, Launcher>()
  function findLauncher(hostName: string): Launcher {
    const launcher = launchers.get(hostName) ?? makeHubLauncher(hub, sdk)
    launchers.set(hostName, launcher)
    return launcher
  }
  const tellExit = hub.bridge.makePublisher(channels.launcher.onExit).sendToAll
  installer.runner?.events.subscribe('message', ({ command: install, body }) => {
    const { hostName, appDirectory, additionalData, automationOption: option } = install
    if (body.type !== 'install-success' || !option?.withLaunch) return
    const argument = option.launchArgument
    const command = {
      hostName,
      appDirectory,
      additionalData,
      ...(argument !== undefined && { launchArgument: argument }),
    }
    const launcher = findLauncher(hostName)
    // A busy launcher silently drops further commands.
    if (launcher.getStatus()) {
      tellExit({ command, message: sdk.launchExits.targetInUse.make(null), stdout: '' })
    } else void launcher.launch(command)
  })
  return installer
}
