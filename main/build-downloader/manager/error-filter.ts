import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { FileAccessError, FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'

/**
 * A step that fails is tried again at once. While a disk is full, the same failure comes ten times a second, and once
 * says it all: whoever resumes the install later hears of it again.
 */
export function makeErrorFilter(): (error: ErrorRecord) => boolean {
  const told = new Set<string>()
  return ({ load: { sign, data } }) => {
    if (!FileAccessError.codec.is(data)) return true
    const failure = `${sign} ${FileAccessErrorHelper.getPosixErrno(data)}`
    const isNews = !told.has(failure)
    told.add(failure)
    return isNews
  }
}
