import { fetchBuildListWithoutVersionId } from '../../../shared/api/builds/operations.ts'
import { deleteChannel } from '../../../shared/api/channels/operations.ts'
import { createGameSetup, fetchGameSetupLatest } from '../../../shared/api/game-setups/operations.ts'
import { deleteGame, fetchGamesList } from '../../../shared/api/games/operations.ts'
import { deleteTrack } from '../../../shared/api/tracks/operations.ts'
import { isLeft, mapRight, right } from '../../../shared/core/result.ts'
import { everyPage, nullIfMissing, once } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import { isUnanswered } from '../../page-shell/data/calls/studio-reach.ts'
import type { BegunSetup } from './begun-setup.ts'

/** A game whose id got lost on its way here is known by the set-up that it was made from. */
async function findGame(begun: BegunSetup, caller: Caller): Promise<Reply<string | null>> {
  const { namespace, setupId, gameId, answers } = begun
  if (gameId || !setupId) return right(gameId)
  const gameName = answers.setup.game.name
  const found = await everyPage(once(fetchGamesList))({ ...caller, namespace, gameName })
  return mapRight(found, (games) => games.find((game) => game.game_setup_id === setupId)?.id ?? null)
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

interface TakenBack {
  /** False while only another attempt can tell. */
  isGone: boolean
  /** The wizard finds them again, for whoever goes on. */
  areAnswersBack: boolean
}

/**
 * Nothing of the game stays but its API key. What the game takes along need not be there any more, and what is refused
 * now will be refused again.
 */
export async function takeBackSetup(begun: BegunSetup, caller: Caller): Promise<TakenBack> {
  const { namespace, channelIds, trackIds } = begun
  const found = await findGame(begun, caller)
  if (isLeft(found) && isUnanswered(found)) return { isGone: false, areAnswersBack: false }
  const gameId = isLeft(found) ? null : found.right
  const game = gameId && { ...caller, namespace, gameId }
  if (game) {
    // The hub may have been closed for weeks, and colleagues have begun to work with the game.
    const queryParams = { offset: 0, limit: 1 }
    const builds = await once(fetchBuildListWithoutVersionId)({ ...game, queryParams })
    if (isUnanswered(builds)) return { isGone: false, areAnswersBack: false }
    if (!isLeft(builds) && builds.right.data.length > 0) return { isGone: true, areAnswersBack: true }
  }
  const answers = putAnswersBack(begun, caller)
  const deletions = game
    ? [
        once(deleteGame)(game),
        ...channelIds.map((channelId) => once(deleteChannel)({ ...game, channelId })),
        ...trackIds.map((trackId) => once(deleteTrack)({ ...game, trackId })),
      ]
    : []
  const replies = await Promise.all([answers, ...deletions])
  return { isGone: !replies.some(isUnanswered), areAnswersBack: !isLeft(replies[0]!) }
}
