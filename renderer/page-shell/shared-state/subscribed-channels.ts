/** The channels that the member follows in a game. All screens share them, and one that changes them reads again. */
import { useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'

import { fetchChannelSubscribeByMe } from '../../../shared/api/channels/operations.ts'
import type { ChannelFilter } from '../../../shared/api/channels/operations.ts'
import type { Channel } from '../../../shared/api/channels/records.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { cachedQuery, everyPage, retried } from '../../foundation/backend/backend.ts'
import type { GameKey, OfGame } from '../../foundation/backend/backend.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useSelectedGame } from '../game-choice/game-choice.ts'

/** So many channels of each type can a member follow in a game. Colleagues may archive more of them than that. */
export const CHANNEL_PER_TYPE_LIMIT = 50

export interface SubscribedChannels {
  distribution: readonly Channel[]
  playtest: readonly Channel[]
  /** Of either type. */
  archived: readonly Channel[]
}

export function inSidebarOrder(channels: readonly Channel[]): Channel[] {
  const nameOf = ({ name }: Channel) => name.toLowerCase()
  return channels.toSorted((one, other) => nameOf(one).localeCompare(nameOf(other)))
}

export const fetchFollowed = everyPage(retried(fetchChannelSubscribeByMe), {
  rowsPerPage: CHANNEL_PER_TYPE_LIMIT,
})

/** A list that could not be read. */
const unread: readonly Channel[] = []
const none: SubscribedChannels = { distribution: unread, playtest: unread, archived: unread }

const useChannelsOfGame = cachedQuery(
  'subscribedChannelByType',
  async (game: OfGame) => {
    // Some of the lists are better than none.
    const read = async (filter: Pick<ChannelFilter, 'archived' | 'type'>) => {
      const followed = await fetchFollowed({ ...game, ...filter })
      return isLeft(followed) ? unread : followed.right
    }
    const [distribution, playtest, archived] = await Promise.all([
      read({ type: 'distribution', archived: false }),
      read({ type: 'playtest', archived: false }),
      read({ archived: true }),
    ])
    return right<SubscribedChannels>({ distribution, playtest, archived })
  },
  {
    outlives: true,
    // Every card asks for them.
    freshForMs: 60_000,
    // One refused answer takes no channel from the member.
    complete: (answer, before) => ({
      distribution: answer.distribution === unread ? before.distribution : answer.distribution,
      playtest: answer.playtest === unread ? before.playtest : answer.playtest,
      archived: answer.archived === unread ? before.archived : answer.archived,
    }),
  },
)

/** For whoever has changed them. Re-renders nothing. */
export function useReadSubscribedAgain(): (game: GameKey) => Promise<void> {
  const client = useQueryClient()
  return useCallback(
    (game) => client.invalidateQueries({ queryKey: [...useChannelsOfGame.key, game] }),
    [client],
  )
}

/** Those of the open game, read as soon as it is known. */
export function useSubscribedChannels() {
  const { namespace } = useMember()
  const { game } = useSelectedGame()
  const { data, isFetching, isPlaceholderData } = useChannelsOfGame({
    namespace,
    gameId: game?.id ?? '',
    enabled: game !== null,
  })
  // The game that was open before has nothing to say here.
  const known = isPlaceholderData ? undefined : data
  return {
    data: known ?? none,
    isFetching,
    /** Nothing is known yet of this game. */
    isLoading: isFetching && !known,
    fetchData: useReadSubscribedAgain(),
  }
}
