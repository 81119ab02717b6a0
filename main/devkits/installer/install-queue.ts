import { BaseAppEvent } from '../../../shared/core/events.ts'

interface QueueEvents<Command> {
  enqueue: Command
  /** Published for every cancel, also if there was nothing to cancel. */
  cancelled: Command
  installingCommandChanged: Command | null
}

/** The installs of one platform, kept in memory only. */
export interface InstallQueue<Command> {
  readonly events: BaseAppEvent<QueueEvents<Command>>
  readonly equal: (one: Command, other: Command) => boolean
  readonly installingCommand: Command | null
  /** Ignores a command that equals the running one or a waiting one. */
  enqueue(command: Command): void
  cancel(command: Command): void
  /** The running command first. */
  getReadonlyQueue(): Command[]
  /**
   * Cancels all installs when another member signs in. A running install continues, but its result is not published.
   */
  forgetAll(): void
  isForgotten(command: Command): boolean

  // The methods below are only for the runner.
  hasWaiting(): boolean
  /** Null while a command runs, and when none waits. */
  startNext(): Command | null
  endRunning(): void
}

export function makeInstallQueue<Command>(equal: InstallQueue<Command>['equal']): InstallQueue<Command> {
  const events: InstallQueue<Command>['events'] = new BaseAppEvent()
  let waiting: Command[] = []
  let installing: Command | null = null
  let forgotten: Command | null = null

  const getReadonlyQueue = () => (installing === null ? [...waiting] : [installing, ...waiting])
  const setInstalling = (command: Command | null) => {
    installing = command
    events.emit('installingCommandChanged', command)
  }

  function cancel(command: Command): void {
    waiting = waiting.filter((known) => !equal(known, command))
    events.emit('cancelled', command)
  }

  return {
    events,
    equal,
    get installingCommand() {
      return installing
    },
    getReadonlyQueue,
    enqueue(command) {
      // The new member has requested the same install, so they get its result.
      if (forgotten !== null && equal(forgotten, command)) forgotten = null
      if (getReadonlyQueue().some((known) => equal(known, command))) return
      waiting.push(command)
      events.emit('enqueue', command)
    },
    cancel,
    forgetAll() {
      forgotten = installing
      for (const command of waiting) cancel(command)
    },
    isForgotten: (command) => command === forgotten,
    hasWaiting: () => waiting.length > 0,
    startNext() {
      if (installing !== null) return null
      const next = waiting.shift() ?? null
      if (next !== null) setInstalling(next)
      return next
    },
    endRunning() {
      if (installing === null) return
      // No result of this install is published. On some platforms, pages would take that for a failure, so it counts
      // as cancelled.
      if (installing === forgotten) events.emit('cancelled', installing)
      setInstalling(null)
    },
  }
}
