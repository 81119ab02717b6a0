import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { FileLogger, makeTimeString } from '../../frame/logs/logs.ts'

export interface OperationLog {
  write(text: string): void
  /** Resolves once everything is written. */
  close(): Promise<void>
}

export interface OperationLogs {
  folder: string
  /** The names of the log files start with this. */
  prefix: string
  clock: Clock
}

let newestTime = ''
let othersOfThatTime = 0

/** Each operation gets its own file, even if several start in the same millisecond. */
function makeFileName({ prefix, clock }: OperationLogs): string {
  const time = makeTimeString(clock.now())
  othersOfThatTime = time === newestTime ? othersOfThatTime + 1 : 0
  newestTime = time
  return `${prefix}${time}_${othersOfThatTime || ''}`
}

/** Opens a log file for one operation. If it cannot be written, the operation goes on without a log. */
export function openOperationLog(logs: OperationLogs): OperationLog {
  const { folder: dir, clock } = logs
  const opening = FileLogger.make({ dir, fileName: makeFileName(logs), clock })
  return {
    write: (text) => void opening.then((log) => isLeft(log) || log.right.console.log(text)),
    async close() {
      const log = await opening
      if (!isLeft(log)) await log.right.close()
    },
  }
}
