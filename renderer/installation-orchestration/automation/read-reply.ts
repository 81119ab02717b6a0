import { isLeft } from '../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'

/** The record was deleted, or the member may no longer see it. */
const GONE = [403, 404, 409]

/** Null if the backend gave no useful answer. The next pass asks again. */
export function readReply<T>(reply: Reply<T>): T | 'gone' | null {
  if (!isLeft(reply)) return reply.right
  return GONE.some((code) => ExtendedFetchErrorsHelper.matchHTTPError(reply.left, code)) ? 'gone' : null
}
