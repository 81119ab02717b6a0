/** The names behind the ids with which the backend lists people. */
import { fetchExternalUserList, fetchUserList } from '../../../shared/api/users/operations.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { retried } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { describeUser } from './assignees.ts'
import type { Assignee } from './assignees.ts'

export type OfNamespace = Caller & { namespace: string }

/** So many ids fit into one address. */
export const IDS_AT_ONCE = 20

export const inPortions = (ids: readonly string[]): string[][] =>
  Array.from({ length: Math.ceil(ids.length / IDS_AT_ONCE) }, (_, at) =>
    ids.slice(at * IDS_AT_ONCE, (at + 1) * IDS_AT_ONCE),
  )

/** Those whom the studio does not know have been invited from elsewhere. */
async function findPortion(caller: OfNamespace, ids: string[]): Promise<Assignee[]> {
  const ask = async (search: typeof fetchUserList, userIds: readonly string[]) => {
    const additionalParams = { limit: IDS_AT_ONCE, offset: 0, userId: userIds.join(',') }
    const found = await retried(search)({ ...caller, additionalParams })
    return isLeft(found) ? [] : found.right.data
  }
  const members = await ask(fetchUserList, ids)
  const others = ids.filter((id) => !members.some(({ userId }) => userId === id))
  const guests = others.length > 0 ? await ask(fetchExternalUserList, others) : []
  return [...members, ...guests].map(describeUser)
}

/** In the order of the ids' portions. Whom nobody knows is left out. */
export async function findUsers(caller: OfNamespace, ids: readonly string[]): Promise<Assignee[]> {
  const portions = inPortions(ids).map((portion) => findPortion(caller, portion))
  return (await Promise.all(portions)).flat()
}
