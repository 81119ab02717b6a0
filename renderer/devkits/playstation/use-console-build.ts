import { useEffect } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useConsoleState } from '../../foundation/state/state.ts'
import type { CardInstallation } from '../../installation/installation.ts'
import { comesAbout } from '../kit/comes-about.ts'
import { orFailure } from '../kit/poll.ts'
import { describeConsoleCard, findDefault } from './card-face.ts'
import { findAddressToAsk } from './console.ts'
import type { Console } from './console.ts'
import { findBuild, isRunning } from './titles.ts'

/** How a card's build stands on the default devkit, and how its game is stopped there. */
export function useConsoleBuild(console: Console, { current }: CardInstallation) {
  const folder = current?.folder ?? ''
  const devkits = console.useDevkits()
  const devkit = findDefault(devkits)
  const titles = console.useTitles(findAddressToAsk(devkit))
  const game = console.usePackage(folder)
  const [deploy] = console.useDeploys(folder)
  const launch = console.useLaunch()
  const stopping = useTask()
  const notify = useNotify()
  const there = findBuild(game.data, titles.data)

  async function stopGame(address: string, processId: string): Promise<void> {
    const told = orFailure(await console.stopGame(address, processId))
    const isOver = async () => !isRunning((await titles.refresh()).data, processId)
    if (isLeft(told) || !(await comesAbout(isOver)))
      notify.warn(`The game on ${address} could not be stopped`)
  }
  const { updateConsoleState } = useConsoleState()
  const buildId = current?.build.id ?? ''
  const runs = there.processId !== null
  useEffect(() => updateConsoleState({ buildId, isRunning: runs }), [updateConsoleState, buildId, runs])

  return {
    devkits,
    /** The default one. */
    devkit,
    acts: describeConsoleCard({
      devkits,
      game,
      there,
      deploy: deploy ? { address: deploy.command.hostName, isQueued: deploy.isQueued } : null,
      isStopping: stopping.isBusy,
    }),
    /** The launcher has been asked for it, and the devkit doesn't tell of it yet. */
    isStarting: launch?.appDirectory === folder && launch.hostName === devkit?.address && !runs,
    stop: (address: string, processId: string) => stopping.run(() => stopGame(address, processId)),
  }
}
