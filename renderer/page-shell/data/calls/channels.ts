import { fetchChannelById, fetchChannelList } from '../../../../shared/api/channels/operations.ts'
import { isLeft, right } from '../../../../shared/core/result.ts'
import { once } from '../../../foundation/backend/backend.ts'
import type { Caller } from '../../../foundation/backend/backend.ts'

interface NamedChannel extends Caller {
  namespace: string | number
  gameId: string | number
  bodyParams: { name: string }
}

/** A game has one channel of a name, whatever its type. */
export async function findChannelNamed({ apiAsyncParam, namespace, gameId, bodyParams }: NamedChannel) {
  const game = { apiAsyncParam, namespace, gameId }
  const { name } = bodyParams
  const found = await once(fetchChannelList)({ ...game, search: name, offset: 0, limit: 100 })
  if (isLeft(found)) return found
  const channel = found.right.data.find((row) => row.name === name)
  return channel ? once(fetchChannelById)({ ...game, channelId: channel.id }) : right(undefined)
}
