/**
 * The only way to end a running hub. Every quit is decided first, and only then do the stop steps run, once. So a
 * refused quit never leaves a hub without its lock or its tray icon.
 */
import { waitAtMost } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { Unsubscribe } from '../../shared/core/events.ts'
import { ShellExit } from '../shell/common/shell-exit.ts'
import type { Shell } from '../shell/shell.ts'
import { scopedLogSettled } from './logs/logs.ts'
import { applicationLog } from './logs/application-log.ts'

/** A step that hangs must not keep the hub from quitting. */
const PATIENCE_MS = 2000

export interface StopStepOptions {
  /** Runs after the other steps have ended, for a step that needs what they still report. */
  isLast?: boolean
  /** How long to wait for the step, if its answer must not be lost. 2,000 by default. */
  patienceMs?: number
  /** The step ends a running game, which could also continue without the hub. */
  endsGame?: boolean
  /**
   * The step hides the window. It is skipped when the system shuts down, since Windows does not wait for a program
   * without a window.
   */
  hidesWindow?: boolean
}

export interface StopOptions {
  /** Lets running games continue, for a hub that is only replaced by the next one. */
  gamesPlayOn?: boolean
  isShutdown?: boolean
}

interface StopStep extends StopStepOptions {
  run: () => unknown
}

export interface QuitGate {
  /** Adds a stop step. The steps start in the order in which they were added. */
  onStop(step: () => unknown, options?: StopStepOptions): Unsubscribe
  /** True as soon as the quit is decided. Windows may close from then on. */
  isQuitting(): boolean
  /** Asks the guard, for callers that end the process themselves. */
  mayQuit(): Promise<boolean>
  /** Quits unless the guard refuses. */
  requestQuit(): Promise<void>
  /** Quits without asking the member. */
  quit(): Promise<void>
  /** Runs the stop steps and starts the hub again. Running games continue. */
  restart(): Promise<void>
  /** Runs the stop steps, for callers that end the process themselves. */
  stop(options?: StopOptions): Promise<void>
  /** Sets the guard, which decides about every quit that the member asks for. */
  guardQuit(mayQuit: () => boolean | Promise<boolean>): void
  /** For a member who opens the hub while it quits: the hub starts again with these arguments once it has stopped. */
  startAgain(args: readonly string[]): void
}

export function makeQuitGate(
  shell: Pick<Shell, 'onQuitRequest' | 'quit' | 'relaunch'>,
  clock: Clock,
): QuitGate {
  const steps = new Set<StopStep>()
  let guard: () => boolean | Promise<boolean> = () => true
  let isQuitting = false
  let hasStopped = false
  let nextArgs: readonly string[] | null = null
  let stopping: Promise<void> | null = null

  async function runStep(run: () => unknown): Promise<void> {
    try {
      await run()
    } catch (error) {
      applicationLog.error('stop', { error })
    }
  }

  const runPatiently = ({ run, patienceMs = PATIENCE_MS }: StopStep) =>
    waitAtMost(patienceMs, runStep(run), clock)

  async function runSteps({ gamesPlayOn, isShutdown }: StopOptions = {}): Promise<void> {
    isQuitting = true
    const all = [...steps].filter(
      ({ endsGame, hidesWindow }) => !(endsGame && gamesPlayOn) && !(hidesWindow && isShutdown),
    )
    await Promise.all(all.filter(({ isLast }) => !isLast).map(runPatiently))
    await Promise.all(all.filter(({ isLast }) => isLast).map(({ run }) => runStep(run)))
    await scopedLogSettled()
    hasStopped = true
  }

  const stop = (options?: StopOptions) => (stopping ??= runSteps(options))

  /** Uses the arguments of a start that came in the meantime, if there was one. */
  function relaunch(): void {
    try {
      shell.relaunch(nextArgs ?? undefined)
    } catch (signal) {
      if (!(signal instanceof ShellExit)) throw signal
    }
  }

  async function quit(options?: StopOptions): Promise<void> {
    await stop(options)
    if (nextArgs) relaunch()
    else shell.quit()
  }

  const mayQuit = async () => isQuitting || guard()
  async function requestQuit(): Promise<void> {
    if (await mayQuit()) await quit()
  }

  shell.onQuitRequest((cause) => {
    if (hasStopped) return 'end'
    // An update ends the process itself after starting its installer.
    if (cause === 'update') void stop()
    else void (cause === 'member' ? requestQuit() : quit({ isShutdown: true }))
    return 'wait'
  })

  return {
    onStop(run, options) {
      const entry = { run, ...options }
      steps.add(entry)
      return () => void steps.delete(entry)
    },
    isQuitting: () => isQuitting,
    mayQuit,
    requestQuit,
    quit: () => quit(),
    async restart() {
      await stop({ gamesPlayOn: true })
      relaunch()
    },
    stop,
    guardQuit: (newGuard) => void (guard = newGuard),
    startAgain(args) {
      // For a link, macOS also reports a start without arguments, which must not replace the link.
      if (!nextArgs || args.length > 0) nextArgs = args
    },
  }
}
