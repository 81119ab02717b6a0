import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'

interface Sending<Command extends Place, Place> {
  installer: {
    getReadonlyQueue(): Promise<Place[] | null | void>
    enqueue(command: Command): Promise<unknown>
  }
  command: Command
  isSame(one: Place, other: Place): boolean
  /** What members call the devkit. */
  target: string
}

/** Puts a build into its platform's queue, and tells the member if that fails or changes nothing. */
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
      // The queue silently drops commands that it already has.
      if (queue.some((other) => isSame(other, command)))
        notify.info(`The build is on its way to ${target} already`)
      else await installer.enqueue(command)
    } catch (error) {
      reportTo('[devkits] / enqueue')(error)
      notify.warn(`The build could not be sent to ${target}`)
    }
  }
}
