import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { FileAccessError, FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'

/** Null for what is told each time. */
function nameFailure({ load: { sign, data } }: ErrorRecord): string | null {
  if (FileAccessError.codec.is(data)) return `${sign} ${FileAccessErrorHelper.getPosixErrno(data)}`
  return FetchErrorWithResponse.codec.is(data) ? `${sign} ${data.load.data.code}` : null
}

/**
 * A step that fails is tried again at once. While a disk is full, or the studio refuses the files, the same failure
 * comes ten times a second, and once says it all: whoever resumes the install later hears of it again.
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
