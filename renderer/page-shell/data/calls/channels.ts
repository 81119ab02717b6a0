import { fetchChannelById, fetchChannelList } from '../../../../shared/api/channels/operations.ts'
import type { Channel } from '../../../../shared/api/channels/records.ts'
import { isLeft, right } from '../../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../../shared/request/api-param.ts'
import { once } from '../../../foundation/backend/backend.ts'
import type { Caller } from '../../../foundation/backend/backend.ts'

interface NewChannel extends Caller {
  namespace: string | number
  gameId: string | number
  bodyParams: Pick<Channel, 'name' | 'public'> & { description?: string }
}

/**
 * The channel that the member has made so. A game has one channel of a name, whatever its type, and a colleague may have
 * taken the name long before.
 */
export async function findMadeChannel(
  type: 'distribution' | 'playtest',
  { apiAsyncParam, namespace, gameId, bodyParams }: NewChannel,
) {
  const game = { apiAsyncParam, namespace, gameId }
  const { name, description = '', public: isPublic } = bodyParams
  const userId = (await APIAsyncParam.toSession(apiAsyncParam))?.user_id
  const found = await once(fetchChannelList)({ ...game, search: name, offset: 0, limit: 100 })
  if (isLeft(found)) return found
  const channel = found.right.data.find(
    (row) =>
      row.name === name &&
      row.type === type &&
      row.created_by === userId &&
      row.description === description &&
      row.public === isPublic,
  )
  return channel ? once(fetchChannelById)({ ...game, channelId: channel.id }) : right(undefined)
}
