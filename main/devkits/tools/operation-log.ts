import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { FileLogger, makeTimeString } from '../../frame/logs/logs.ts'

export interface OperationLog {
  write(text: string): void
  /** Resolves once everything is in the file. */
  close(): Promise<void>
}

export interface OperationLogs {
  folder: string
  /** The names of the files begin with it. */
  prefix: string
  clock: Clock
}

/** A file for one operation. Where it cannot be written, the operation goes on without it. */
export function openOperationLog({ folder, prefix, clock }: OperationLogs): OperationLog {
  const fileName = `${prefix}${makeTimeString(clock.now())}_`
  const opening = FileLogger.make({ dir: folder, fileName, clock })
  return {
    write: (text) => void opening.then((log) => isLeft(log) || log.right.console.log(text)),
    async close() {
      const log = await opening
      if (!isLeft(log)) await log.right.close()
    },
  }
}
