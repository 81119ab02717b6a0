import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { FileAccessError, FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'

/** Null for errors that are reported every time. */
function nameFailure({ load: { sign, data } }: ErrorRecord): string | null {
  if (FileAccessError.codec.is(data)) return `${sign} ${FileAccessErrorHelper.getPosixErrno(data)}`
  return FetchErrorWithResponse.codec.is(data) ? `${sign} ${data.load.data.code}` : null
}

/**
 * A failed step is retried at once. While a disk is full, or the studio refuses the files, the same error occurs ten
 * times a second, so it is reported only once. A resumed install gets a new filter and reports it again.
 */
export function makeErrorFilter(): (error: ErrorRecord) => boolean {
  const told = new Set<string>()
  return (error) => {
    const failure = nameFailure(error)
    if (failure === null) return true
    const isNews = !told.has(failure)
    told.add(failure)
    return isNews
  }
}
