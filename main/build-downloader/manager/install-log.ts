/** Writes the log of one install to a file of its own. */
import type { Clock } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { getCurrentTimestamp } from '../../../shared/text/local-time.ts'
import { FileLogger, makeTimeString } from '../../frame/logs/logs.ts'
import type { InstallLogEntry } from '../transfer/install-logger.ts'

const TAG_WIDTH = 10

export interface InstallLog {
  write(entry: InstallLogEntry): void
  writeError(error: ErrorRecord): void
  close(): Promise<void>
}

export interface InstallLogPlace {
  folder: string
  clock: Clock
  showSignedUrls: boolean
}

export async function openInstallLog({
  folder,
  clock,
  showSignedUrls,
}: InstallLogPlace): Promise<Result<ErrorRecord, InstallLog>> {
  const fileName = `DownloaderLog_${makeTimeString(clock.now())}_`
  const opened = await FileLogger.make({ dir: folder, fileName, clock, showSignedUrls })
  if (isLeft(opened)) return opened
  const { console: file, close } = opened.right
  return right({
    write: ([tag, detail = '']) => file.log(getCurrentTimestamp(clock.now()), tag.padEnd(TAG_WIDTH), detail),
    writeError: ({ load }) => file.log(`${load.sign}:\n${toText(load.data)}\nError==end`),
    close,
  })
}

function toText(data: unknown): string {
  try {
    return JSON.stringify(data) ?? String(data)
  } catch {
    return String(data)
  }
}
