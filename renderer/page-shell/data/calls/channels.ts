import { fetchChannelById, fetchChannelList } from '../../../../shared/api/channels/operations.ts'
import type { Channel, ChannelDetail } from '../../../../shared/api/channels/records.ts'
import { isLeft, right } from '../../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../../shared/request/api-param.ts'
import { keepChange, once } from '../../../foundation/backend/backend.ts'
import type { BackendCall, Caller } from '../../../foundation/backend/backend.ts'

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

interface OneChannel extends Caller {
  namespace: string | number
  gameId: string | number
  channelId: string | number
}

/** Takes access away, and once more when a colleague who has saved the channel at the same moment has given it back. */
export const forGood =
  <Argument extends OneChannel>(
    removal: BackendCall<Argument, null>,
    isBack: (argument: Argument, channel: ChannelDetail) => boolean,
  ): BackendCall<Argument, null> =>
  async (argument) => {
    const { apiAsyncParam, namespace, gameId, channelId } = argument
    const channel = { apiAsyncParam, namespace, gameId, channelId, withGroup: true, withViewer: true }
    return keepChange(await removal(argument), {
      read: () => once(fetchChannelById)(channel),
      repeat: (now) => (isBack(argument, now) ? removal(argument) : null),
    })
  }
