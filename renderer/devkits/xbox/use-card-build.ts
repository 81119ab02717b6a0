import { isLeft } from '../../../shared/core/result.ts'
import { XboxInstallCommandHelper } from '../../../shared/devkits/xbox/records.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { XboxProxy } from '../../foundation/proxies/proxies.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'
import { waitUntil } from '../kit/wait-until.ts'
import { useLaunchArguments } from '../kit/launch-arguments.ts'
import { useSendBuild } from '../kit/send-build.ts'
import { notThere, useXboxBuild, useXboxDeploys } from './builds.ts'
import { describeXboxCard, findDefaultXbox } from './card-face.ts'
import { useXboxDevkits } from './devkits.ts'
import type { XboxType } from './devkits.ts'
import { useXboxLink } from './link.ts'

const { xbApp, xboxInstaller } = XboxProxy

/** Returns what a card shows about its build on the default devkit, and the actions there. */
export function useCardBuild(part: DevkitPartProps) {
  const { current, gameInfo, target } = part.installation
  const type: XboxType = target?.startsWith('xsx') ? 'xsx' : 'xboxonegdk'
  const folder = current?.folder ?? ''
  const devkits = useXboxDevkits()
  const address = findDefaultXbox(devkits.list, type)?.address ?? null
  const isGone = useXboxLink(address).data === null
  const there = useXboxBuild(isGone ? null : address, folder)
  const [deploying] = useXboxDeploys(folder)
  const findLaunchArguments = useLaunchArguments(part)
  const sending = useTask()
  const stopping = useTask()
  const notify = useNotify()
  const sendBuild = useSendBuild()

  async function deployTo(deviceAddress: string): Promise<void> {
    const launchArgument = (await findLaunchArguments()) ?? ''
    const { versionLower, packageFullName } = there.data ?? (await there.refresh()).data ?? notThere
    await sendBuild({
      installer: {
        getReadonlyQueue: xboxInstaller.getReadonlyQueue,
        enqueue: xboxInstaller.enqueueInstallation,
      },
      command: {
        appDirectory: folder,
        deviceAddress,
        versionLower,
        packageFullName,
        launchArgument,
        deploymentName: gameInfo.game.name,
      },
      isSame: XboxInstallCommandHelper.equal,
      target: deviceAddress,
    })
  }

  async function stopOn(deviceAddress: string): Promise<void> {
    // The name of the package changes with the installed version.
    const { packageFullName } = (await there.refresh()).data ?? notThere
    const told = await xbApp.terminate({ deviceAddress, packageFullName }).catch(reportTo('[devkits] / stop'))
    const isOver = async () => !(await there.refresh()).data?.running
    if (!told || isLeft(told) || !(await waitUntil(isOver))) notify.warn('Failed stopping games')
  }

  return {
    type,
    folder,
    devkits,
    acts: describeXboxCard({
      type,
      devkits: devkits.list,
      deploy: deploying ? { address: deploying.command.deviceAddress, isQueued: deploying.isQueued } : null,
      isRunning: there.data?.running ?? false,
      isStopping: stopping.isBusy,
    }),
    isSending: sending.isBusy,
    deploy: (deviceAddress: string) => sending.run(() => deployTo(deviceAddress)),
    stop: (deviceAddress: string) => stopping.run(() => stopOn(deviceAddress)),
  }
}
