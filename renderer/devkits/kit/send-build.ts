import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'

interface Sending<Command extends Place, Place> {
  installer: {
    getReadonlyQueue(): Promise<Place[] | null | void>
    enqueue(command: Command): Promise<unknown>
  }
  command: Command
  isSame(one: Place, other: Place): boolean
  /** The devkit's name for the member. */
  target: string
}

/**
 * Puts a build into its platform's queue. The member is notified if that fails or if the build is already in the
 * queue.
 */
export function useSendBuild() {
  const notify = useNotify()
  return async function sendBuild<Command extends Place, Place>({
    installer,
    command,
    isSame,
    target,
  }: Sending<Command, Place>) {
    try {
      const queue = (await installer.getReadonlyQueue()) ?? []
      // The queue silently drops commands that it already contains.
      if (queue.some((other) => isSame(other, command)))
        notify.info(`The build is on its way to ${target} already`)
      else await installer.enqueue(command)
    } catch (error) {
      reportTo('[devkits] / enqueue')(error)
      notify.warn(`The build could not be sent to ${target}`)
    }
  }
}
