/** Runs the install commands of one queue, one at a time. */
import type { Clock } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { asTask } from '../../../shared/core/tasks.ts'
import type { InstallSuccess, Told } from '../../../shared/devkits/installer.ts'
import { keepEnd } from '../../processes/output.ts'
import { toFailure } from '../tools/failure.ts'
import type { Failure } from '../tools/failure.ts'
import { runToolStoppably } from '../tools/run-tool.ts'
import type { InstallQueue } from './install-queue.ts'
import { KEPT_ERROR_OUTPUT } from '../../processes/run.ts'
import type { Install, InstallSteps, ToolEnd } from './install-steps.ts'

interface RunnerEvents<Command, Message> {
  message: Told<Command, Message | InstallSuccess>
  error: Told<Command, ErrorRecord>
  /** Published after the last message or error of an install, while it is still the running one. */
  ended: Command
}

export interface InstallRunner<Command, Message = never> {
  readonly events: BaseAppEvent<RunnerEvents<Command, Message>>
  /** Ends the running install and starts no more. */
  stop(): Promise<void>
}

export function makeInstallRunner<Command, Message = never>(
  queue: InstallQueue<Command>,
  steps: InstallSteps<Command, Message>,
  clock: Clock,
): InstallRunner<Command, Message> {
  const events: InstallRunner<Command, Message>['events'] = new BaseAppEvent()
  const stopping = new AbortController()
  let running = Promise.resolve()

  const fail = (command: Command, error: ErrorRecord) => {
    if (steps.label !== null) console.error(steps.label, error.load.sign, error.load.data)
    if (!queue.isForgotten(command)) events.emit('error', { command, body: error })
  }

  async function runTool(install: Install<Command, Message>): Promise<Result<Failure, ToolEnd>> {
    // The install was cancelled before the tool started.
    if (install.signal.aborted) return right({ code: null, errorOutput: '' })
    const { tool, args, ...place } = steps.callTool(install)
    const reader = steps.readOutput?.(install)
    const errorOutput = keepEnd(KEPT_ERROR_OUTPUT)
    try {
      const end = await runToolStoppably(tool, args, {
        ...place,
        clock,
        signal: install.signal,
        onOutput: (piece) => reader?.onOutput?.(piece),
        onError(piece) {
          errorOutput.add(piece)
          reader?.onError?.(piece)
        },
      })
      return mapRight(end, ({ code }) => ({ code, errorOutput: errorOutput.text() }))
    } finally {
      await reader?.end?.()
    }
  }

  function judgeByExitCode(install: Install<Command, Message>, end: Result<Failure, ToolEnd>): void {
    if (isLeft(end)) return install.fail(steps.installError.make(end.left))
    const { code, errorOutput } = end.right
    if (code === 0) return install.tell({ type: 'install-success' })
    const log = steps.errorLogField && { [steps.errorLogField]: errorOutput }
    install.fail(steps.installError.make({ code, ...log }))
  }

  async function takeSteps(command: Command, signal: AbortSignal): Promise<void> {
    const found = await steps.findPackage(command)
    if (isLeft(found)) return fail(command, found.left)
    const install: Install<Command, Message> = {
      command,
      file: found.right,
      signal,
      clock,
      tell(body) {
        if (!queue.isForgotten(command)) events.emit('message', { command, body })
      },
      fail: (error) => fail(command, error),
    }
    const prepared = await steps.prepare?.(install)
    if (prepared && isLeft(prepared)) return fail(command, prepared.left)
    const end = await runTool(install)
    if (steps.judge) steps.judge(install, end)
    else judgeByExitCode(install, end)
  }

  /** The next install starts even if this one throws. */
  async function runNext(): Promise<void> {
    try {
      const command = queue.startNext()
      if (command === null) return
      const cancelling = new AbortController()
      const stopListening = queue.events.subscribe('cancelled', (cancelled) => {
        if (queue.equal(cancelled, command)) cancelling.abort()
      })
      const signal = AbortSignal.any([cancelling.signal, stopping.signal])
      await takeSteps(command, signal).catch((thrown: unknown) =>
        fail(command, steps.installError.make(toFailure(thrown))),
      )
      stopListening()
      if (!queue.isForgotten(command)) events.emit('ended', command)
    } finally {
      // Starts in a later turn, so that pages first learn that this install has ended.
      if (queue.hasWaiting()) void asTask(start)
      queue.endRunning()
    }
  }

  function start(): void {
    if (queue.installingCommand === null && !stopping.signal.aborted) running = runNext()
  }
  queue.events.subscribe('enqueue', start)

  return {
    events,
    stop() {
      stopping.abort()
      return running
    },
  }
}
