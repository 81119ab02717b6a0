import { isLeft, isRight, right } from '../../../../shared/core/result.ts'
import type { Result } from '../../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper, isAbort, wasNeverSent } from '../../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../../shared/request/failures.ts'

export type Reply<T> = Result<ExtendedFetchErrors, T>

/** True when the request failed on the way, so that a retry may help. A refusal by the backend doesn't count. */
export const isLostConnection = (reply: Reply<unknown> | null): boolean =>
  reply !== null &&
  isLeft(reply) &&
  reply.left.load.sign === 'FetchErrorNetwork' &&
  !isAbort(reply.left) &&
  !wasNeverSent(reply.left)

const MOST_AT_ONCE = 8

/** Calls `ask` once for each distinct item, a few at a time. Returns the replies in the order of the items. */
export async function askEach<Item, T>(
  items: readonly Item[],
  ask: (item: Item) => Promise<T>,
): Promise<T[]> {
  const asked = new Map<string, Promise<T>>()
  const replies: T[] = []
  let next = 0
  async function askInTurn(): Promise<void> {
    while (next < items.length) {
      const at = next++
      const item = items[at]!
      const key = JSON.stringify(item)
      const reply = asked.get(key) ?? ask(item)
      asked.set(key, reply)
      replies[at] = await reply
    }
  }
  await Promise.all(Array.from({ length: MOST_AT_ONCE }, askInTurn))
  return replies
}

/** Treats the given status codes as "no such record" instead of a failure. */
export const nullAt = <T>(reply: Reply<T>, ...codes: number[]): Reply<T | null> =>
  isLeft(reply) && codes.some((code) => ExtendedFetchErrorsHelper.matchHTTPError(reply.left, code))
    ? right(null)
    : reply

/** Returns the records that exist, or the first failure in the order of the items. */
export async function inBulk<Item, T>(
  items: readonly Item[],
  ask: (item: Item) => Promise<Reply<T | null>>,
): Promise<Reply<T[]>> {
  const replies = await askEach(items, ask)
  return replies.find(isLeft) ?? right(findRecords(replies))
}

export const findRecords = <T>(replies: readonly Reply<T | null>[]): T[] =>
  replies.flatMap((reply) => (isRight(reply) && reply.right !== null ? [reply.right] : []))
