/**
 * The channels that the member follows in a game. All screens share them. A screen that changes them calls `fetchData`
 * afterwards.
 */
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

/**
 * The number of channels of each type that a member can follow in a game. There may be more archived ones, because
 * colleagues archive channels too.
 */
export const CHANNEL_PER_TYPE_LIMIT = 50

export interface SubscribedChannels {
  distribution: readonly Channel[]
  playtest: readonly Channel[]
  /** Archived channels of both types. */
  archived: readonly Channel[]
}

export function inSidebarOrder(channels: readonly Channel[]): Channel[] {
  const nameOf = ({ name }: Channel) => name.toLowerCase()
  return channels.toSorted((one, other) => nameOf(one).localeCompare(nameOf(other)))
}

export const fetchFollowed = everyPage(retried(fetchChannelSubscribeByMe), {
  rowsPerPage: CHANNEL_PER_TYPE_LIMIT,
})

/** Stands for a list that couldn't be loaded. It is compared by identity. */
const unread: readonly Channel[] = []
const none: SubscribedChannels = { distribution: unread, playtest: unread, archived: unread }

const useChannelsOfGame = cachedQuery(
  'subscribedChannelByType',
  async (game: OfGame) => {
    // If one list can't be loaded, the others are still returned.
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
    // Every card uses this query.
    freshForMs: 60_000,
    // Keeps the previous list where a request has failed.
    complete: (answer, before) => ({
      distribution: answer.distribution === unread ? before.distribution : answer.distribution,
      playtest: answer.playtest === unread ? before.playtest : answer.playtest,
      archived: answer.archived === unread ? before.archived : answer.archived,
    }),
  },
)

/** For screens that have changed the channels. It doesn't cause re-renders by itself. */
export function useReadSubscribedAgain(): (game: GameKey) => Promise<void> {
  const client = useQueryClient()
  return useCallback(
    (game) => client.invalidateQueries({ queryKey: [...useChannelsOfGame.key, game] }),
    [client],
  )
}

/** The followed channels of the open game. They load once that game is known. */
export function useSubscribedChannels() {
  const { namespace } = useMember()
  const { game } = useSelectedGame()
  const { data, isFetching, isPlaceholderData } = useChannelsOfGame({
    namespace,
    gameId: game?.id ?? '',
    enabled: game !== null,
  })
  // Placeholder data belongs to the game that was open before.
  const known = isPlaceholderData ? undefined : data
  return {
    data: known ?? none,
    isFetching,
    /** True while nothing is known of this game yet. */
    isLoading: isFetching && !known,
    fetchData: useReadSubscribedAgain(),
  }
}
