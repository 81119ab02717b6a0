/** Finds people's names by their ids. */
import { fetchExternalUserList, fetchUserList } from '../../../shared/api/users/operations.ts'
import { isLeft, isRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { retried } from '../../foundation/backend/backend.ts'
import type { OfNamespace } from '../../foundation/backend/backend.ts'
import { describeUser } from './assignees.ts'
import type { Assignee } from './assignees.ts'

/** As many ids as fit into one address. */
export const IDS_AT_ONCE = 20

export const inPortions = (ids: readonly string[]): string[][] =>
  Array.from({ length: Math.ceil(ids.length / IDS_AT_ONCE) }, (_, at) =>
    ids.slice(at * IDS_AT_ONCE, (at + 1) * IDS_AT_ONCE),
  )

type Found = Promise<Result<ExtendedFetchErrors, Assignee[]>>

/** Ids that are no members of the studio may be invited guests. */
async function findPortion(caller: OfNamespace, ids: string[]): Found {
  const ask = (search: typeof fetchUserList, userIds: readonly string[]) => {
    const additionalParams = { limit: IDS_AT_ONCE, offset: 0, userId: userIds.join(',') }
    return retried(search)({ ...caller, additionalParams })
  }
  const members = await ask(fetchUserList, ids)
  if (isLeft(members)) return members
  const others = ids.filter((id) => !members.right.data.some(({ userId }) => userId === id))
  // Errors are ignored: not every studio has guests, and not every member may search them.
  const guests = others.length > 0 ? await ask(fetchExternalUserList, others) : null
  return right(
    [...members.right.data, ...(guests && isRight(guests) ? guests.right.data : [])].map(describeUser),
  )
}

/** Fails if one portion fails. Otherwise people would be missing from the list. */
export async function findAll(ids: readonly string[], find: (portion: string[]) => Found): Found {
  const portions = await Promise.all(inPortions(ids).map(find))
  return portions.find(isLeft) ?? right(portions.filter(isRight).flatMap((portion) => portion.right))
}

/** Skips unknown ids. */
export const findUsers = (caller: OfNamespace, ids: readonly string[]): Found =>
  findAll(ids, (portion) => findPortion(caller, portion))
