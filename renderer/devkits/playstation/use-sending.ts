import { isSameDeploy } from '../../../shared/devkits/playstation/records.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { diagnosticLogProxy } from '../../foundation/proxies/proxies.ts'
import { getAppSetting } from '../../foundation/state/state.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'
import { useLaunchArguments } from '../kit/launch-arguments.ts'
import { useSendBuild } from '../kit/send-build.ts'
import type { Console, DeployCommand } from './console.ts'
import type { ConsoleDevkit } from './devkits.ts'

type Automation = DeployCommand['automationOption']

/** Ignores failures, since the deploy does not depend on this line in the log. */
export const noteInLog = (line: string): void =>
  void diagnosticLogProxy.writeLog(line).catch(reportTo('[devkits] / log'))

/** Shown if the launch arguments of a build cannot be read. */
const withoutArguments = {
  play: 'Cannot get default launch argument, playing without it',
  PS4: 'Cannot get default launch arguments, playing without it',
  PS5: 'Cannot get default launch arguments, deploy & playing without it',
}

/** Deploys and launches a card's build. `DevkitResultsProvider` shows the results. */
export function useSending({ name, installer, launcher }: Console, part: DevkitPartProps) {
  const notify = useNotify()
  const sendBuild = useSendBuild()
  const findLaunchArguments = useLaunchArguments(part)
  const { gameInfo, current } = part.installation

  const describe = ({ address }: ConsoleDevkit) => ({
    hostName: address,
    appDirectory: current?.folder ?? '',
    additionalData: { gameName: gameInfo.game.name },
  })
  function note(what: 'Deploy' | 'Launch', { address, sdkVersion }: ConsoleDevkit, more = ''): void {
    const build = current?.build.id
    noteInLog(
      `${what} ${name} to device ${address} with SDK ${sdkVersion ?? null} from build ${build}${more}`,
    )
  }
  async function enqueue(devkit: ConsoleDevkit, automationOption: Automation): Promise<void> {
    const command = { ...describe(devkit), automationOption }
    await sendBuild({ installer, command, isSame: isSameDeploy, target: devkit.address })
  }

  /** Undefined arguments start the game without any. */
  async function launch(devkit: ConsoleDevkit, launchArgument: string | undefined): Promise<void> {
    const { autoRedeployPlaystation } = await getAppSetting()
    if (autoRedeployPlaystation) {
      note('Launch', devkit, ' with option redeploy')
      return enqueue(devkit, { withLaunch: true, launchArgument })
    }
    const other = await launcher.getStatus()
    if (other) {
      // The launcher silently drops a second launch.
      const { hostName, additionalData } = other
      notify.warn(`${additionalData.gameName} still runs on ${hostName}. Stop it to play another build.`)
      return
    }
    note('Launch', devkit)
    launcher.launch({ ...describe(devkit), launchArgument }).catch((error: unknown) => {
      reportTo('[devkits] / launch')(error)
      notify.warn('The game could not be started')
    })
  }

  return {
    launch,
    play: async (devkit: ConsoleDevkit) => launch(devkit, await findLaunchArguments(withoutArguments.play)),
    async deployAndPlay(devkit: ConsoleDevkit): Promise<void> {
      const launchArgument = await findLaunchArguments(withoutArguments[name])
      note('Deploy', devkit)
      await enqueue(devkit, { withLaunch: true, launchArgument })
    },
    async deploy(devkit: ConsoleDevkit): Promise<void> {
      note('Deploy', devkit)
      await enqueue(devkit, { withLaunch: false })
    },
  }
}
