/** What a failed call says about the studio's backend. */
import { isLeft } from '../../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper, isAnswerLost } from '../../../../shared/request/failures.ts'
import { is5xx, StatusCodes } from '../../../../shared/request/status-codes.ts'
import type { Reply } from './in-bulk.ts'

const PASSING_CODES: readonly number[] = [StatusCodes.UNAUTHORIZED, StatusCodes.TOO_MANY_REQUESTS]

/**
 * True when the backend couldn't be reached, its reply broke off, it has a temporary problem, or it refused an expired
 * token.
 */
export function isOutOfReach(reply: Reply<unknown>): boolean {
  if (!isLeft(reply)) return false
  const { load } = reply.left
  return (
    load.sign === 'FetchErrorNetwork' ||
    isAnswerLost(reply.left) ||
    (load.sign === 'FetchErrorWithResponse' &&
      (is5xx(load.data.code) || PASSING_CODES.includes(load.data.code)))
  )
}

/** True when only another attempt can show the result. That includes calls that failed because nobody is signed in. */
export const isUnanswered = (reply: Reply<unknown>): boolean =>
  isOutOfReach(reply) || (isLeft(reply) && reply.left.load.sign === 'MissingSessionError')

export const isRefusedWith = (reply: Reply<unknown>, code: number): boolean =>
  isLeft(reply) && ExtendedFetchErrorsHelper.matchHTTPError(reply.left, code)
