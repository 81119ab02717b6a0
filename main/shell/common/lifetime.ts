import { setImmediate } from 'node:timers/promises'
import type { QuitCause, Shell } from '../shell.ts'
import { makeQuitRequests } from './quit-requests.ts'
import type { Recorder } from './recorder.ts'
import { ShellExit } from './shell-exit.ts'

export interface Lifetime extends Pick<Shell, 'onQuitRequest' | 'quit' | 'exit' | 'relaunch'> {
  /** Asks the hub to quit, as the system's menu, a shutdown or an update does. */
  requestQuit(cause: QuitCause): void
  /** Resolves with the exit status. */
  readonly ended: Promise<number>
  /** Throws the exit signal again if code keeps running after the end. */
  assertRunning(): void
}

interface LifetimeParts {
  recorder: Recorder
  /** Asks each window to close. False when one of them stays open, which cancels the quit. */
  closeWindows(): Promise<boolean>
  /** Runs last. Ends the process, unless the hub runs inside a test. */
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
    // Lets the reply to the page's request to quit go out first.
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

/** Ends a hub from outside, as tests do when they have finished. */
export async function endShell({ exit, ended }: Pick<Lifetime, 'exit' | 'ended'>): Promise<number> {
  try {
    exit(0)
  } catch (signal) {
    if (!(signal instanceof ShellExit)) throw signal
  }
  return ended
}
