import { useEffectEvent, useLayoutEffect } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import type { CardInstallation } from '../../installation/installation.ts'
import { waitUntil } from '../kit/wait-until.ts'
import { describeConsoleCard } from './card-face.ts'
import type { Console } from './console.ts'
import { useNoteRunning } from './running-builds.tsx'
import { hasEnded } from './titles.ts'
import { useBuildThere } from './use-build-there.ts'
import type { ChooseDevkit } from './use-build-there.ts'

/** Returns the state of a card's build on a devkit, and a function that stops its game there. */
export function useCardBuildThere(console: Console, { current }: CardInstallation, choose?: ChooseDevkit) {
  const folder = current?.folder ?? ''
  const build = useBuildThere(console, folder, choose)
  const { devkit, titles, isRunning } = build
  const stopping = useTask()
  const notify = useNotify()
  useNoteRunning(isRunning, {
    console,
    buildId: current?.build.id ?? '',
    folder,
    address: devkit?.address ?? '',
  })

  async function stopGame(address: string, processId: string): Promise<void> {
    const told = await console.stopGame(address, processId).catch(reportTo('[devkits] / stop'))
    const isOver = async () => hasEnded((await titles.refresh()).data, processId)
    if (!told || isLeft(told) || !(await waitUntil(isOver)))
      notify.warn(`The game on ${address} could not be stopped`)
  }
  return {
    ...build,
    folder,
    isStopping: stopping.isBusy,
    stop: (address: string, processId: string) => stopping.run(() => stopGame(address, processId)),
  }
}

/** After a deploy, the known list of games is outdated. Returns true until the devkit has been asked again. */
function useAskingAgain(isGoing: boolean, ask: () => Promise<unknown>): boolean {
  const { isBusy, run } = useTask()
  const askNow = useEffectEvent(() => run(ask))
  useLayoutEffect(() => (isGoing ? () => askNow() : undefined), [isGoing])
  return isBusy
}

/** Returns what a card shows about its build on the default devkit. */
export function useConsoleBuild(console: Console, installation: CardInstallation) {
  const { folder, devkits, devkit, titles, game, there, isStopping, stop } = useCardBuildThere(
    console,
    installation,
  )
  const [deploy] = console.useDeploys(folder)
  const isAskingAgain = useAskingAgain(deploy !== undefined, titles.refresh)
  const launch = console.useLaunch()
  return {
    devkits,
    /** The default devkit. */
    devkit,
    acts: describeConsoleCard({
      devkits,
      game,
      there: isAskingAgain && !there.isInstalled ? { ...there, isInstalled: null } : there,
      deploy: deploy ? { address: deploy.command.hostName, isQueued: deploy.isQueued } : null,
      isStopping,
    }),
    /** The game was launched, but the devkit does not list it as running yet. */
    isStarting: launch?.appDirectory === folder && launch.hostName === devkit?.address,
    stop,
  }
}
