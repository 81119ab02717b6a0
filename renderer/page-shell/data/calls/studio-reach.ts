/** What a failed call says about the studio. */
import { isLeft } from '../../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper } from '../../../../shared/request/failures.ts'
import { is5xx, StatusCodes } from '../../../../shared/request/status-codes.ts'
import type { Reply } from './in-bulk.ts'

const PASSING_CODES: readonly number[] = [StatusCodes.UNAUTHORIZED, StatusCodes.TOO_MANY_REQUESTS]

/** It could not be reached, does not work just now, or has not seen the member's new token yet. */
export function isOutOfReach(reply: Reply<unknown>): boolean {
  if (!isLeft(reply)) return false
  const { load } = reply.left
  return (
    load.sign === 'FetchErrorNetwork' ||
    (load.sign === 'FetchErrorWithResponse' &&
      (is5xx(load.data.code) || PASSING_CODES.includes(load.data.code)))
  )
}

/** Also when nobody is signed in any more: only another attempt can tell. */
export const isUnanswered = (reply: Reply<unknown>): boolean =>
  isOutOfReach(reply) || (isLeft(reply) && reply.left.load.sign === 'MissingSessionError')

export const isRefusedWith = (reply: Reply<unknown>, code: number): boolean =>
  isLeft(reply) && ExtendedFetchErrorsHelper.matchHTTPError(reply.left, code)
