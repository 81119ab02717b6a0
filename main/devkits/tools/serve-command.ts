/** Requests of the page that run a tool, and fail when it does. */
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Failure } from './failure.ts'
import { openOperationLog } from './operation-log.ts'
import type { OperationLogs } from './operation-log.ts'

interface FailureListeners {
  /** Stands before the failure in the main log. */
  label: string
  logs: OperationLogs
  publish(failure: Failure): void
}

/** Makes a handler whose request fails with the text of the failure, once everybody has been told. */
export function makeCommandServer({ label, logs, publish }: FailureListeners) {
  async function handleError({ message }: Failure): Promise<void> {
    console.error(label, message)
    publish({ message })
    const log = openOperationLog(logs)
    log.write(message)
    await log.close()
  }

  return <Argument, Answer>(run: (argument: Argument) => Promise<Result<Failure, Answer>>) =>
    async (argument: Argument): Promise<Answer> => {
      const answer = await run(argument)
      if (!isLeft(answer)) return answer.right
      await handleError(answer.left)
      throw new Error(answer.left.message)
    }
}
