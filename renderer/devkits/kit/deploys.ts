import { useEffect, useState } from 'react'

import { right } from '../../../shared/core/result.ts'
import type { InstallerChannels, InstallProgress } from '../../../shared/devkits/installer.ts'
import type { MainService } from '../../foundation/bridge/main-service.ts'
import { polled } from './polled.ts'

/** The events that change the queue, and the queue itself. */
type Installer<Command> = Pick<
  MainService<InstallerChannels<Command>>,
  'getReadonlyQueue' | 'onEnqueue' | 'onCancelled' | 'onInstallingCommandChanged'
>

export interface Deploy<Command> {
  command: Command
  /** The deploy waits for another one, since each platform installs only one build at a time. */
  isQueued: boolean
}

/**
 * Returns a hook for the running and waiting deploys of a build, whichever screen has started them. The running one
 * comes first. All cards of a platform share one poll:
 *
 *   const usePS5Deploys = deploysOf(PS5Proxy.installer, ({ appDirectory }) => appDirectory)
 *
 *   const [deploy] = usePS5Deploys(folder)
 */
export function deploysOf<Command>(installer: Installer<Command>, folderOf: (command: Command) => string) {
  const useQueue = polled({
    read: async () => right((await installer.getReadonlyQueue()) ?? []),
    follow(tell) {
      const { onEnqueue, onCancelled, onInstallingCommandChanged } = installer
      const stops = [onEnqueue(tell), onCancelled(tell), onInstallingCommandChanged(tell)]
      return () => stops.forEach((stop) => stop())
    },
  })
  return function useDeploys(folder: string): Deploy<Command>[] {
    const queue = useQueue(true).data ?? []
    return queue
      .map((command, place) => ({ command, isQueued: place > 0 }))
      .filter(({ command }) => folderOf(command) === folder)
  }
}

export type TellingInstaller<Command> = Pick<
  MainService<InstallerChannels<Command, InstallProgress>>,
  'onMessage' | 'onInstallingCommandChanged'
>

/** Returns the progress of the running install in percent. It is 0 until the tool reports it. */
export function useInstallProgress<Command>(installer: TellingInstaller<Command>): number {
  const { onMessage, onInstallingCommandChanged } = installer
  const [percent, setPercent] = useState(0)
  useEffect(() => {
    const stops = [
      onMessage(({ body }) => {
        if (body.type === 'install-progress') setPercent(body.progress)
      }),
      // The next install may be of the same build for another devkit.
      onInstallingCommandChanged(() => setPercent(0)),
    ]
    return () => stops.forEach((stop) => stop())
  }, [onMessage, onInstallingCommandChanged])
  return percent
}
