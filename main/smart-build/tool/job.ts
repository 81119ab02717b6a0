/** One run of the maker's tool: its messages, its end, and the way to stop it. */
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { runProgram } from '../../processes/run.ts'
import type { StartFailure } from '../../processes/run.ts'
import type { ToolOutputReader } from './output.ts'

/** The tool shuts down when it reads this. Killing it could leave its cache half written. */
const STOP_LINE = 'kvluad-uwxrkvc-ube-frdxotaa\n'

/** Used instead of an exit code if the tool could not be started. */
export const NOT_STARTED = -1

/** Null if a signal has ended the tool. Windows has no signals, so a killed process has an exit code there. */
export type ExitCode = number | null

export interface ToolJob<Message, Failure = ExitCode> {
  /**
   * A failure in `message` is the reason why the tool could not be started. `output` is emitted for all output, even
   * if it contains no message.
   */
  readonly events: BaseAppEvent<{ message: Result<StartFailure, Message>; output: null }>
  /** Asks the tool to shut down. It ends some time later, with any exit code. */
  stop(): void
  /** For a tool that ignores a stop request. */
  kill(): Promise<void>
  readonly endPromise: Promise<Result<Failure, 0>>
}

interface JobOptions<Message> {
  /** Creates the readers of the standard output. */
  read?: (emit: (message: Message) => void) => readonly ToolOutputReader[]
  /** Called with every piece of the standard output before it is read. */
  onStdout?: ((piece: string) => void) | undefined
}

export function startJob<Message>(
  program: string,
  args: readonly string[],
  { read = () => [], onStdout }: JobOptions<Message> = {},
): ToolJob<Message> {
  const events: ToolJob<Message>['events'] = new BaseAppEvent()
  const readers = read((message) => events.emit('message', right(message)))
  const started = runProgram(program, args, {
    onOutput(piece) {
      onStdout?.(piece)
      events.emit('output', null)
      for (const reader of readers) reader.read(piece)
    },
  })

  async function follow(): Promise<Result<ExitCode, 0>> {
    const run = await started
    if (isLeft(run)) {
      onStdout?.(run.left.message)
      events.emit('message', run)
      return left(NOT_STARTED)
    }
    const { code } = await run.right.ended
    for (const reader of readers) reader.end()
    return code === 0 ? right(0) : left(code)
  }

  return {
    events,
    endPromise: follow(),
    async stop() {
      const run = await started
      if (isLeft(run)) return
      run.right.write(STOP_LINE)
      run.right.closeInput()
    },
    async kill() {
      const run = await started
      if (!isLeft(run)) await run.right.kill('SIGKILL')
    },
  }
}
