/** Ends a start that cannot continue: shows one dialog and exits. */
import type { ErrorRecord } from '../../shared/core/errors.ts'
import type { MessageBoxOptions, Shell } from '../shell/shell.ts'
import { service } from './hub.ts'
import { scopedLogSettled, partLog } from './logs/logs.ts'

const log = partLog('MainApplicationErrorHandler')

export interface FatalErrorHandler {
  killAppWithDialogSync(dialog: MessageBoxOptions): Promise<never>
  killAppFromMachineLockFailure(): Promise<never>
  /** For errors that are not error records. */
  killAppByUnexpectedError(error: unknown): Promise<never>
  killAppByErrorType(error: ErrorRecord): Promise<never>
}

export const fatalErrors = service<FatalErrorHandler>('fatal errors')

const MESSAGES: Record<string, string | undefined> = {
  FileLoggerInitError: 'Failed to initialize log file. Please contact our support.',
  DataDirInitializationCrashError:
    'Crashed during data directory initialization. Please contact our support.',
  DataDirPrerequisitesError: 'Failed initializing data directory. Please contact our support.',
  DMInitError: 'Failed to initialize download manager. Please contact our support.',
}

export function describeFatalError(failure: unknown): string {
  if (failure instanceof Error) return failure.stack ?? failure.message
  try {
    return JSON.stringify(failure) || String(failure)
  } catch {
    return String(failure)
  }
}

export const MainApplicationErrorHandler = {
  make(shell: Shell, productName: string): FatalErrorHandler {
    const errorTitle = `Unable to initialize ${productName}`

    async function killAppWithDialogSync(dialog: MessageBoxOptions): Promise<never> {
      await scopedLogSettled()
      await shell.messageBox(dialog).catch(console.error)
      return shell.exit(1)
    }

    const killWithMessage = (message: string) =>
      killAppWithDialogSync({ type: 'error', title: errorTitle, message })

    const killAppFromMachineLockFailure = () =>
      killWithMessage(
        `LockError ${productName} cannot be opened because the program is already running on your other account in this device`,
      )

    function killAppByUnexpectedError(unexpectedError: unknown): Promise<never> {
      log.error('killAppByUnexpectedError', { errorTitle, unexpectedError })
      console.error(unexpectedError)
      return killWithMessage(`UnexpectedError ${describeFatalError(unexpectedError)}`)
    }

    async function exitSilently(): Promise<never> {
      console.error(
        `Another instance is of ${productName} is running. Notifying the existing process and exiting silently`,
      )
      await scopedLogSettled()
      return shell.exit(0)
    }

    return {
      killAppWithDialogSync,
      killAppFromMachineLockFailure,
      killAppByUnexpectedError,
      killAppByErrorType(error) {
        const { sign } = error.load
        log.error('killAppByErrorType', { errorTitle, sign })
        if (sign === 'UserLockFailedError') return exitSilently()
        if (sign === 'MachineLockFailedError') return killAppFromMachineLockFailure()
        const message = MESSAGES[sign]
        return message ? killWithMessage(message) : killAppByUnexpectedError(error)
      },
    }
  },
}
