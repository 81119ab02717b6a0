import { deleteChannel } from '../../../shared/api/channels/operations.ts'
import { createGameSetup, fetchGameSetups } from '../../../shared/api/game-setups/operations.ts'
import type { GameSetup } from '../../../shared/api/game-setups/records.ts'
import { deleteGame, fetchGamesList } from '../../../shared/api/games/operations.ts'
import type { ListRange } from '../../../shared/api/operation/operation.ts'
import { deleteTrack } from '../../../shared/api/tracks/operations.ts'
import { isLeft, mapRight, right } from '../../../shared/core/result.ts'
import { everyPage, once } from '../../foundation/backend/backend.ts'
import type { Caller, OfGame, OfNamespace } from '../../foundation/backend/backend.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import { isRefusedWith, isUnanswered } from '../../page-shell/data/calls/studio-reach.ts'
import { fetchNewestSetup } from '../../page-shell/data/onboarding.ts'
import type { BegunSetup } from './begun-setup.ts'
import { isInUse } from './game-in-use.ts'

interface FoundGame {
  gameId: string | null
  /** The set-up of another game with the same name. */
  otherSetupId?: string | null | undefined
  /** No game has this name. */
  isNameFree?: boolean
}

/** If the answer with the game's id got lost, finds the game by its set-up. */
async function findGame(begun: BegunSetup, caller: Caller): Promise<Reply<FoundGame>> {
  const { namespace, setupId, gameId, answers } = begun
  if (gameId || !setupId) return right({ gameId })
  const gameName = answers.setup.game.name
  const found = await everyPage(once(fetchGamesList))({ ...caller, namespace, gameName })
  return mapRight(found, (games) => {
    const own = games.find((game) => game.game_setup_id === setupId)
    const other = games.find(({ name }) => name === gameName)
    return own ? { gameId: own.id } : { gameId: null, otherSetupId: other?.game_setup_id, isNameFree: !other }
  })
}

const fetchAllSetups = everyPage(({ offset, limit, ...namespace }: OfNamespace & ListRange) =>
  once(fetchGameSetups)({ ...namespace, queryParams: { offset, limit } }),
)

/** True if this set-up and all newer ones are finished. */
async function isFinished(setupId: string, asked: OfNamespace): Promise<boolean> {
  const read = await fetchAllSetups(asked)
  const setups = isLeft(read) ? [] : read.right
  const finished = setups.find(({ id }) => id === setupId)
  if (!finished) return false
  const isNewer = ({ created_at }: GameSetup) => Date.parse(created_at) >= Date.parse(finished.created_at)
  return setups.filter(isNewer).every(({ state }) => state === 'COMPLETED')
}

/** Saves the answers again as an unfinished set-up, unless a colleague has saved newer ones. */
async function putAnswersBack(
  { setupId, answers, namespace }: BegunSetup,
  { otherSetupId }: FoundGame,
  { userId, ...caller }: Caller & { userId: string },
): Promise<Reply<unknown>> {
  const asked = { ...caller, namespace }
  const latest = await fetchNewestSetup(asked)
  if (isLeft(latest)) return latest
  const isOurs = setupId
    ? latest.right?.id === setupId
    : latest.right?.state === 'COMPLETED' &&
      latest.right.setup.game.name === answers.setup.game.name &&
      (latest.right.created_by ?? userId) === userId
  // If a colleague has finished the same set-up first, our answers would make it unfinished again.
  const isDone = isOurs && otherSetupId && (await isFinished(otherSetupId, asked))
  return isOurs && !isDone ? once(createGameSetup)({ ...asked, bodyParams: answers }) : right(null)
}

export interface TakenBack extends Pick<FoundGame, 'isNameFree'> {
  /**
   * "in use": others have begun to work with the game, so it stays. "unknown": only another attempt can show whether it
   * is gone. "refused": the studio does not delete it.
   */
  game: 'settled' | 'in use' | 'unknown' | 'refused'
  /** Whether the wizard can continue with the saved answers. */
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
  // Deleting the game also deletes its channels and tracks, so their own deletions may fail.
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
  const named: FoundGame = isLeft(found) ? { gameId: null } : found.right
  const { gameId, isNameFree } = named
  const game = gameId && { ...caller, namespace: begun.namespace, gameId }
  const inUse = game ? await isInUse(begun, { ...game, userId }) : right(false)
  if (isUnanswered(inUse)) return { game: 'unknown', areAnswersBack: false }
  if (!isLeft(inUse) && inUse.right) return { game: 'in use', areAnswersBack: true }
  // A game that cannot be read is not deleted, since colleagues may be using it.
  const isHidden = isLeft(inUse) && !isRefusedWith(inUse, 404)
  const [answers, end] = await Promise.all([
    putAnswersBack(begun, named, { ...caller, userId }),
    isHidden ? ('refused' as const) : game ? deleteHalfMade(begun, game) : ('settled' as const),
  ])
  return { game: isUnanswered(answers) ? 'unknown' : end, areAnswersBack: !isLeft(answers), isNameFree }
}
