import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { APIParamCall } from '../../../shared/request/api-param-call.ts'
import type { ExtendedFetchErrors, FetchErrors } from '../../../shared/request/failures.ts'
import type { Caller } from './calls.ts'

interface Row {
  id: string
}

/** For whoever goes on with it after the page has been loaded anew. */
export interface Begun {
  /** The ids of those that were there before, as told when it began. */
  before?: readonly string[] | undefined
  /** Hears them before anything is made. */
  onBegin?(before: readonly string[]): unknown
}

interface Making<Made extends Row> extends Caller, Begun {
  /** Reads those for which the new one could be taken. */
  findAlike(): Promise<Result<ExtendedFetchErrors, readonly Made[]>>
  make(): Promise<Result<ExtendedFetchErrors, Made>>
}

/**
 * Makes a record once, also when the answer gets lost: what is there now, and was not there before, is the one.
 * Under the standard retry, which neither of the two calls needs.
 */
export function makeOnce<Made extends Row>(making: Making<Made>): Promise<Result<ExtendedFetchErrors, Made>> {
  const { apiAsyncParam, findAlike, make, onBegin } = making
  let known = making.before

  async function attempt(): Promise<Result<ExtendedFetchErrors, Made>> {
    const alike = await findAlike()
    if (isLeft(alike)) return alike
    const made = alike.right.find(({ id }) => known && !known.includes(id))
    if (made) return right(made)
    if (!known) {
      known = alike.right.map(({ id }) => id)
      await onBegin?.(known)
    }
    return make()
  }
  return APIParamCall.callWithRetry(apiAsyncParam, attempt as () => Promise<Result<FetchErrors, Made>>, {})
}
