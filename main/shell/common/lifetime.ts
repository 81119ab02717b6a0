import { setImmediate } from 'node:timers/promises'
import type { QuitCause, Shell } from '../shell.ts'
import { makeQuitRequests } from './quit-requests.ts'
import type { Recorder } from './recorder.ts'
import { ShellExit } from './shell-exit.ts'

export interface Lifetime extends Pick<Shell, 'onQuitRequest' | 'quit' | 'exit' | 'relaunch'> {
  /** What the system's menu, a shutdown or an update does. */
  requestQuit(cause: QuitCause): void
  /** Resolves with the exit status. */
  readonly ended: Promise<number>
  /** Throws the exit signal again for code that ran on after the end. */
  assertRunning(): void
}

interface LifetimeParts {
  recorder: Recorder
  /** Asks each window and closes it. False when one of them stays: the quit is off then. */
  closeWindows(): Promise<boolean>
  /** The last thing that happens. Ends the process, where it is the hub's own. */
  end(status: number): void
}

export function makeLifetime({ recorder, closeWindows, end }: LifetimeParts): Lifetime {
  const { note } = recorder
  const { ask, onQuitRequest } = makeQuitRequests()
  const { promise: ended, resolve: resolveEnded } = Promise.withResolvers<number>()
  let endStatus: number | null = null
  let isQuitting = false

  function finish(status: number): void {
    if (endStatus !== null) return
    endStatus = status
    resolveEnded(status)
    end(status)
  }

  async function closeAndFinish(): Promise<void> {
    // The page's request to quit still gets its reply.
    await setImmediate()
    if (await closeWindows()) finish(0)
    isQuitting = false
  }

  function requestQuit(cause: QuitCause): void {
    if (isQuitting || endStatus !== null || ask(cause) === 'wait') return
    isQuitting = true
    note('quit')
    void closeAndFinish()
  }

  return {
    ended,
    assertRunning() {
      if (endStatus !== null) throw new ShellExit(endStatus)
    },
    onQuitRequest,
    requestQuit,
    quit: () => requestQuit('system'),
    exit(status) {
      if (endStatus === null) note('exit', status)
      finish(status)
      throw new ShellExit(status)
    },
    relaunch(args) {
      if (endStatus === null) note('relaunch', args)
      finish(0)
      throw new ShellExit(0)
    },
  }
}

/** Ends a hub from outside, as a test does when it has seen enough. */
export async function endShell({ exit, ended }: Pick<Lifetime, 'exit' | 'ended'>): Promise<number> {
  try {
    exit(0)
  } catch (signal) {
    if (!(signal instanceof ShellExit)) throw signal
  }
  return ended
}
