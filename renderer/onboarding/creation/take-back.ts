import { fetchBuildListWithoutVersionId } from '../../../shared/api/builds/operations.ts'
import { deleteChannel, fetchChannelList } from '../../../shared/api/channels/operations.ts'
import type { Channel } from '../../../shared/api/channels/records.ts'
import { createGameSetup, fetchGameSetupLatest } from '../../../shared/api/game-setups/operations.ts'
import { deleteGame, fetchGamesList } from '../../../shared/api/games/operations.ts'
import { deleteTrack, fetchTrackList } from '../../../shared/api/tracks/operations.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import { isLeft, mapRight, right } from '../../../shared/core/result.ts'
import { everyPage, nullIfMissing, once } from '../../foundation/backend/backend.ts'
import type { Caller, OfGame } from '../../foundation/backend/backend.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import { isRefusedWith, isUnanswered } from '../../page-shell/data/calls/studio-reach.ts'
import type { BegunSetup } from './begun-setup.ts'

/** A game whose id got lost on its way here is known by the set-up that it was made from. */
async function findGame(begun: BegunSetup, caller: Caller): Promise<Reply<string | null>> {
  const { namespace, setupId, gameId, answers } = begun
  if (gameId || !setupId) return right(gameId)
  const gameName = answers.setup.game.name
  const found = await everyPage(once(fetchGamesList))({ ...caller, namespace, gameName })
  return mapRight(found, (games) => games.find((game) => game.game_setup_id === setupId)?.id ?? null)
}

/** Besides the member, who follows each channel that the hub makes. */
const hasPeople = ({ member_count = 0, viewers, groups }: Channel, userId: string): boolean =>
  member_count > 1 || (groups ?? []).length > 0 || (viewers ?? []).some(({ user_id }) => user_id !== userId)

/** Whether somebody has worked with the game since. The hub may have been closed for weeks. */
async function isInUse(
  { channelIds, trackIds, asked }: BegunSetup,
  { userId, ...game }: OfGame & { userId: string },
): Promise<Reply<boolean>> {
  const [builds, channels, tracks] = await Promise.all([
    once(fetchBuildListWithoutVersionId)({ ...game, queryParams: { offset: 0, limit: 1 } }),
    everyPage(once(fetchChannelList))({ ...game, withGroup: true, withViewer: true }),
    everyPage(once(fetchTrackList))(game),
  ])
  if (isLeft(builds)) return builds
  if (isLeft(channels)) return channels
  if (isLeft(tracks)) return tracks
  const isOwnChannel = ({ id, name, is_default }: Channel) =>
    is_default || channelIds.includes(id) || (asked?.name === name && !asked.channelId)
  const isOwnTrack = ({ id, name, channel_id, is_default }: Track) =>
    is_default || trackIds.includes(id) || (asked?.name === name && asked.channelId === channel_id)
  return right(
    builds.right.data.length > 0 ||
      channels.right.some((channel) => !isOwnChannel(channel) || hasPeople(channel, userId)) ||
      !tracks.right.every(isOwnTrack),
  )
}

/** Newer answers are a colleague's, and stay. */
async function putAnswersBack(begun: BegunSetup, caller: Caller): Promise<Reply<unknown>> {
  const { namespace, setupId, answers } = begun
  const latest = await nullIfMissing(once(fetchGameSetupLatest))({ ...caller, namespace })
  if (isLeft(latest)) return latest
  const isOurs = setupId
    ? latest.right?.id === setupId
    : latest.right?.state === 'COMPLETED' && latest.right.setup.game.name === answers.setup.game.name
  return isOurs ? once(createGameSetup)({ ...caller, namespace, bodyParams: answers }) : right(null)
}

export interface TakenBack {
  /** "unknown" while only another attempt can tell, "refused" when the studio does not delete the game. */
  game: 'settled' | 'unknown' | 'refused'
  /** The wizard finds them again, for whoever continues. */
  areAnswersBack: boolean
}

async function deleteHalfMade(
  { channelIds, trackIds }: BegunSetup,
  game: OfGame,
): Promise<TakenBack['game']> {
  const deletion = once(deleteGame)(game)
  const replies = await Promise.all([
    deletion,
    ...channelIds.map((channelId) => once(deleteChannel)({ ...game, channelId })),
    ...trackIds.map((trackId) => once(deleteTrack)({ ...game, trackId })),
  ])
  if (replies.some(isUnanswered)) return 'unknown'
  // The game takes its channels and tracks along, so their own deletions may be refused.
  const deleted = await deletion
  return isLeft(deleted) && !isRefusedWith(deleted, 404) ? 'refused' : 'settled'
}

/** Deletes a half-made game, except for its API key. A game that others have begun to work with stays. */
export async function takeBackSetup(
  begun: BegunSetup,
  { userId, ...caller }: Caller & { userId: string },
): Promise<TakenBack> {
  const found = await findGame(begun, caller)
  if (isUnanswered(found)) return { game: 'unknown', areAnswersBack: false }
  const gameId = isLeft(found) ? null : found.right
  const game = gameId && { ...caller, namespace: begun.namespace, gameId }
  const inUse = game ? await isInUse(begun, { ...game, userId }) : right(false)
  if (isUnanswered(inUse)) return { game: 'unknown', areAnswersBack: false }
  if (!isLeft(inUse) && inUse.right) return { game: 'settled', areAnswersBack: true }
  // What nobody can look at is not deleted.
  const isHidden = isLeft(inUse) && !isRefusedWith(inUse, 404)
  const [answers, end] = await Promise.all([
    putAnswersBack(begun, caller),
    isHidden ? ('refused' as const) : game ? deleteHalfMade(begun, game) : ('settled' as const),
  ])
  return { game: isUnanswered(answers) ? 'unknown' : end, areAnswersBack: !isLeft(answers) }
}
