/** Handles requests of the page that run a tool. They fail if the tool fails. */
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Failure } from './failure.ts'
import { openOperationLog } from './operation-log.ts'
import type { OperationLogs } from './operation-log.ts'

interface FailureListeners {
  /** Prefix of the failure in the main log. */
  label: string
  logs: OperationLogs
  publish(failure: Failure): void
}

interface CommandOptions {
  /** Pages send this request every few seconds, so a failure that repeats is logged only once. */
  isPolled?: boolean
}

/** Returns a handler. If the command fails, it publishes the failure and then rejects with its text. */
export function makeCommandServer({ label, logs, publish }: FailureListeners) {
  async function writeDown(message: string): Promise<void> {
    console.error(label, message)
    const log = openOperationLog(logs)
    log.write(message)
    await log.close()
  }

  return <Argument, Answer>(
    run: (argument: Argument) => Promise<Result<Failure, Answer>>,
    { isPolled = false }: CommandOptions = {},
  ) => {
    let lastFailure: string | null = null
    return async (argument: Argument): Promise<Answer> => {
      const answer = await run(argument)
      const goesOn = isPolled && isLeft(answer) && answer.left.message === lastFailure
      lastFailure = isLeft(answer) ? answer.left.message : null
      if (!isLeft(answer)) return answer.right
      const { message } = answer.left
      publish({ message })
      if (!goesOn) await writeDown(message)
      throw new Error(message)
    }
  }
}
