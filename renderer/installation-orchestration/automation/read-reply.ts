import { isLeft } from '../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'

/** It was deleted, or is none of the member's business any more. */
const GONE = [403, 404, 409]

/** Null when nobody can tell now: then the next pass asks again. */
export function readReply<T>(reply: Reply<T>): T | 'gone' | null {
  if (!isLeft(reply)) return reply.right
  return GONE.some((code) => ExtendedFetchErrorsHelper.matchHTTPError(reply.left, code)) ? 'gone' : null
}
