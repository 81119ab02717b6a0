import {
  createChannelGroupViewer,
  createChannelViewer,
  deleteChannelGroup,
  deleteChannelViewer,
  fetchChannelById,
  fetchChannelList,
} from '../../../../shared/api/channels/operations.ts'
import type { Channel, ChannelDetail } from '../../../../shared/api/channels/records.ts'
import { isLeft, right } from '../../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../../shared/request/api-param.ts'
import { keepChange, once, orGone } from '../../../foundation/backend/backend.ts'
import type { BackendCall, Caller, Repairable } from '../../../foundation/backend/backend.ts'

interface NewChannel extends Caller {
  namespace: string | number
  gameId: string | number
  bodyParams: Pick<Channel, 'name' | 'public'> & { description?: string }
}

/**
 * Finds the channel that a request has created although its reply was lost. The name isn't enough to recognise it:
 * names are unique within a game, and a colleague may have used this one long ago.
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

const idsWithAccess = {
  people: ({ viewers }: ChannelDetail): readonly unknown[] => viewers?.map(({ user_id }) => user_id) ?? [],
  groups: ({ groups }: ChannelDetail): readonly unknown[] => groups?.map(({ group_id }) => group_id) ?? [],
}

/**
 * Grants or removes access to a channel. A colleague who saves the channel at the same moment restores the old access,
 * so this checks afterwards. `findLost` returns what has to be sent again, or null.
 */
const changeAccess =
  <Argument extends OneChannel, T>(
    of: keyof typeof idsWithAccess,
    change: BackendCall<Argument, T>,
    findLost: (now: readonly unknown[], argument: NoInfer<Argument>, made: NoInfer<T>) => Argument | null,
  ): BackendCall<Argument & Repairable, T> =>
  ({ onRepaired, ...rest }) => {
    const argument = rest as unknown as Argument
    const { apiAsyncParam, namespace, gameId, channelId } = argument
    const channel = { apiAsyncParam, namespace, gameId, channelId, withGroup: true, withViewer: true }
    return keepChange(() => change(argument), {
      apiAsyncParam,
      record: `${of} of channel ${channelId}`,
      onRepaired,
      read: () => once(fetchChannelById)(channel),
      repair(now, made) {
        const lost = findLost(idsWithAccess[of](now), argument, made)
        return lost && change(lost)
      },
    })
  }

export const admitPeople = changeAccess('people', once(createChannelViewer), (now, argument, made) => {
  const users = made.map(({ user_id }) => user_id).filter((id) => !now.includes(id))
  return users.length > 0 ? { ...argument, bodyParams: { users } } : null
})
export const admitGroups = changeAccess('groups', once(createChannelGroupViewer), (now, argument, made) => {
  const groups = made.map(({ group_id }) => group_id).filter((id) => !now.includes(id))
  return groups.length > 0 ? { ...argument, bodyParams: { groups } } : null
})
export const removePerson = changeAccess('people', orGone(once(deleteChannelViewer)), (now, argument) =>
  now.includes(argument.userId) ? argument : null,
)
export const removeGroup = changeAccess('groups', orGone(once(deleteChannelGroup)), (now, argument) =>
  now.includes(argument.groupId) ? argument : null,
)
