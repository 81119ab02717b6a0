/**
 * The one way out of a running hub. Every quit is first decided; only then do the stop steps run,
 * once, so that no refused quit leaves a hub without its lock or its tray.
 */
import { sleep } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import type { Unsubscribe } from '../../shared/core/events.ts'
import { ShellExit } from '../shell/common/shell-exit.ts'
import type { Shell } from '../shell/shell.ts'
import { scopedLogSettled } from './logs/logs.ts'
import { log } from './logs/application-log.ts'

/** A step that hangs must not keep the hub from quitting. */
const PATIENCE_MS = 2000

export interface StopStepOptions {
  /** Waits for the others to end, so that it hears what they have to say. */
  isLast?: boolean
  /** For a step that waits for an answer which must not be lost. */
  patienceMs?: number
  /** Ends a game that the member plays, which can as well go on without the hub. */
  endsGame?: boolean
  /** Left out when the system shuts down: Windows waits for no program without a window. */
  hidesWindow?: boolean
}

export interface StopOptions {
  /** For a hub that only makes room for the next one. */
  gamesPlayOn?: boolean
  isShutdown?: boolean
}

interface StopStep extends StopStepOptions {
  run: () => unknown
}

export interface QuitGate {
  /** Adds a step of the stop. The steps start in the order in which they were added. */
  onStop(step: () => unknown, options?: StopStepOptions): Unsubscribe
  /** True from the moment quitting is decided: windows may close now. */
  isQuitting(): boolean
  /** Asks the guard, for callers that then end the process themselves. */
  mayQuit(): Promise<boolean>
  /** Quits unless the guard refuses. */
  requestQuit(): Promise<void>
  /** Quits without asking anybody. */
  quit(): Promise<void>
  /** Stops and starts again. Games play on meanwhile. */
  restart(): Promise<void>
  /** Runs the stop steps, for callers that then end the process themselves. */
  stop(options?: StopOptions): Promise<void>
  /** Decides about every quit that the member asks for, wherever they do. */
  guardQuit(mayQuit: () => boolean | Promise<boolean>): void
  /** The member has opened the hub while it quits: it starts again with these arguments once it has stopped. */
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
      log.error('stop', { error })
    }
  }

  async function runPatiently({ run, patienceMs = PATIENCE_MS }: StopStep): Promise<void> {
    const patience = new AbortController()
    await Promise.race([runStep(run), sleep(patienceMs, clock, patience.signal)])
    patience.abort()
  }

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

  /** With the arguments of the start that came meanwhile, if there was one. */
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
    // An update ends the process itself, once it has started its installer.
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
      // macOS tells of a link and, apart from it, of the wish to open the hub.
      if (!nextArgs || args.length > 0) nextArgs = args
    },
  }
}
