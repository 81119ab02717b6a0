import { isLeft } from '../../../shared/core/result.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import type { CardInstallation } from '../../installation/installation.ts'
import { comesAbout } from '../kit/comes-about.ts'
import { describeConsoleCard } from './card-face.ts'
import type { Console } from './console.ts'
import { useNoteRunning } from './running-builds.tsx'
import { hasEnded } from './titles.ts'
import { useBuildThere } from './use-build-there.ts'

/** What a card shows of its build on the default devkit, and how its game is stopped there. */
export function useConsoleBuild(console: Console, { current }: CardInstallation) {
  const folder = current?.folder ?? ''
  const { devkits, devkit, titles, game, there, isRunning } = useBuildThere(console, folder)
  const [deploy] = console.useDeploys(folder)
  const launch = console.useLaunch()
  const stopping = useTask()
  const notify = useNotify()
  useNoteRunning(isRunning, { console, buildId: current?.build.id ?? '', folder })

  async function stopGame(address: string, processId: string): Promise<void> {
    const told = await console.stopGame(address, processId).catch(reportTo('[devkits] / stop'))
    const isOver = async () => hasEnded((await titles.refresh()).data, processId)
    if (!told || isLeft(told) || !(await comesAbout(isOver)))
      notify.warn(`The game on ${address} could not be stopped`)
  }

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
    /** It was asked for, and the devkit doesn't tell of it yet. */
    isStarting: launch?.appDirectory === folder && launch.hostName === devkit?.address,
    stop: (address: string, processId: string) => stopping.run(() => stopGame(address, processId)),
  }
}
