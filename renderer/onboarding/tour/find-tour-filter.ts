import { matchPath } from 'react-router'

import { fetchChannelSubscribeByMe } from '../../../shared/api/channels/operations.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { retried } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { gameChannelPath } from '../../foundation/vocabulary/hub-routes.ts'
import { fetchTrackListWithRetry } from '../../page-shell/data/calls/tracks.ts'
import { LastOpenNamespaceGameHelper } from '../../page-shell/game-choice/game-choice.ts'
import { CHANNEL_PER_TYPE_LIMIT, inSidebarOrder } from '../../page-shell/shared-state/subscribed-channels.ts'

interface Toured {
  namespace: string
  gameId: string
}

async function findLatestChannelId(
  { namespace, gameId }: Toured,
  userId: string,
): Promise<string | undefined> {
  const last = await LastOpenNamespaceGameHelper.getNamespaceSelectedGame({ namespace, userId })
  const { params } = matchPath(gameChannelPath.distribution, last?.latestSelectedChannel ?? '') ?? {}
  return params?.gameId === gameId ? params.channelId : undefined
}

/** Finds the steps to skip because the game has nothing to show for them. Null if the studio cannot be read. */
export async function findTourFilter(game: Toured & Caller, userId: string) {
  const part = { type: 'distribution', archived: false, limit: CHANNEL_PER_TYPE_LIMIT, offset: 0 } as const
  const followed = await retried(fetchChannelSubscribeByMe)({ ...game, ...part })
  if (isLeft(followed)) return null
  const channels = inSidebarOrder(followed.right.data)
  const latestId = await findLatestChannelId(game, userId)
  // The tour opens the channel that the member had open last, or else the first one.
  const shown = channels.find(({ id }) => id === latestId) ?? channels[0]
  if (!shown) return { removedChannel: true, removedTrack: true, removeTrackContainer: true }
  const tracks = await fetchTrackListWithRetry({ ...game, channelId: shown.id, limit: 1, offset: 0 })
  if (isLeft(tracks)) return null
  return { removedChannel: false, removedTrack: tracks.right.data.length === 0, removeTrackContainer: false }
}
