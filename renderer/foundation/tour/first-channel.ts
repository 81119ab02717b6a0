/** Finds the first channel that a new studio can share: one of its oldest game. */
import { fetchChannelList } from '../../../shared/api/channels/operations.ts'
import { fetchGamesList } from '../../../shared/api/games/operations.ts'
import type { Game } from '../../../shared/api/games/records.ts'
import { isLeft, left, mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { nullIfMissing, retried } from '../backend/backend.ts'
import type { OfNamespace } from '../backend/backend.ts'

/** Reads the oldest game. Fails with null when there is no game. */
export async function fetchThatExactlySingleGame(
  studio: OfNamespace,
): Promise<Result<ExtendedFetchErrors | null, Game>> {
  const oldest = { ...studio, offset: 0, limit: 1, sortBy: 'created_at:asc' } as const
  const games = await nullIfMissing(retried(fetchGamesList))(oldest)
  if (isLeft(games)) return games
  const game = games.right?.data[0]
  return game ? right(game) : left(null)
}

export async function fetchShareableChannelId(
  studio: OfNamespace,
): Promise<Result<ExtendedFetchErrors, string | null>> {
  const game = await fetchThatExactlySingleGame(studio)
  if (isLeft(game)) return game.left ? left(game.left) : right(null)
  const first = { ...studio, gameId: game.right.id, offset: 0, limit: 1 }
  const channels = await nullIfMissing(retried(fetchChannelList))(first)
  return mapRight(channels, (page) => page?.data[0]?.id ?? null)
}
