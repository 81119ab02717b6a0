import { sleep } from '../../../shared/core/clock.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { APIParamCall } from '../../../shared/request/api-param-call.ts'
import { ExtendedFetchErrorsHelper, isAnswerLost } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors, FetchErrors } from '../../../shared/request/failures.ts'
import type { BackendCall, Caller } from './calls.ts'
import { hashQuestion } from './hash-question.ts'

interface Row {
  id: string
}

/** For callers that continue after the page has been reloaded. */
export interface Begun {
  /** The ids that `onBegin` received before the reload. */
  before?: readonly string[] | undefined
  /** Receives the ids of the existing records, before a new one is made. */
  onBegin?(before: readonly string[]): unknown
}

interface Making<Made extends Row> extends Caller, Begun {
  /** Reads the records that look like the new one. */
  findAlike(): Promise<Result<ExtendedFetchErrors, readonly Made[]>>
  make(): Promise<Result<ExtendedFetchErrors, Made>>
}

/** Wait before the last search: the backend may still be creating the record after the connection broke. */
const LAST_LOOK_MS = 3000

/**
 * Creates a record only once, even when the answer gets lost: a matching record that was not there before is taken for
 * the new one. It could also be a colleague's, because these records do not say who made them. So the known ids apply
 * to this call only, and the member's next try starts over.
 *
 * Both calls run under the standard retry and must not retry themselves.
 */
export async function makeOnce<Made extends Row>(
  making: Making<Made>,
): Promise<Result<ExtendedFetchErrors, Made>> {
  const { apiAsyncParam, findAlike, make, onBegin } = making
  let known = making.before
  let isUnconfirmed = false
  const findMade = (alike: readonly Made[]) => alike.find(({ id }) => known && !known.includes(id))

  async function attempt(): Promise<Result<ExtendedFetchErrors, Made>> {
    const alike = await findAlike()
    if (isLeft(alike)) return alike
    const made = findMade(alike.right)
    if (made) return right(made)
    if (!known) {
      known = alike.right.map(({ id }) => id)
      await onBegin?.(known)
    }
    const answer = await make()
    if (isLeft(answer) && isAnswerLost(answer.left)) isUnconfirmed = true
    return answer
  }
  const answer = await APIParamCall.callWithRetry(
    apiAsyncParam,
    attempt as () => Promise<Result<FetchErrors, Made>>,
    {},
  )
  // Also looks after a refusal: the backend refuses a second request while it is still creating the first record.
  if (!isLeft(answer) || !isUnconfirmed) return answer
  await sleep(LAST_LOOK_MS)
  const alike = await findAlike()
  const made = !isLeft(alike) && findMade(alike.right)
  return made ? right(made) : answer
}

const NAME_TAKEN = 409

/** Requests whose answer got lost. The backend may have created the record anyway. */
const unanswered = new Set<string>()

/**
 * For records with unique names, where the backend refuses a second one. When the answer to the first click got lost,
 * that refusal may mean that the member's record already exists. `find` must return only a record that equals the
 * wanted one, because a colleague may have taken the name.
 *
 *   mutation(makeNamed(once(createDevice), findDevice))
 */
export const makeNamed =
  <Argument extends Caller, Made>(
    make: BackendCall<Argument, Made>,
    find: BackendCall<NoInfer<Argument>, Made | undefined>,
  ): BackendCall<Argument, Made> =>
  async (argument) => {
    const { apiAsyncParam: _, ...question } = argument
    const key = hashQuestion(question)
    const answer = await make(argument)
    if (isLeft(answer) && isAnswerLost(answer.left)) {
      unanswered.add(key)
      return answer
    }
    const wasUnanswered = unanswered.delete(key)
    if (!isLeft(answer) || !wasUnanswered) return answer
    if (!ExtendedFetchErrorsHelper.matchHTTPError(answer.left, NAME_TAKEN)) return answer
    const found = await find(argument)
    return isLeft(found) || !found.right ? answer : right(found.right)
  }
