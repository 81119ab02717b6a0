import { fetchChannelSubscriber } from '../../../shared/api/channels/operations.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { cachedQuery, everyPage, repeating, retried } from '../../foundation/backend/backend.ts'
import type { OfGame } from '../../foundation/backend/backend.ts'
import { findUsers } from './find-users.ts'

interface Question extends OfGame {
  channelId: string
}

async function fetchSubscribers(channel: Question) {
  const subscribers = await everyPage(retried(fetchChannelSubscriber))(channel)
  if (isLeft(subscribers)) return subscribers
  const ids = new Set(subscribers.right.map(({ user_id }) => user_id))
  return findUsers(channel, [...ids])
}

/** All subscribers of the channel, with their names. */
export const useSubscribers = cachedQuery('channelSubscribers', repeating(fetchSubscribers))
