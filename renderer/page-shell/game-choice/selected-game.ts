/** The game that the member works on, and the act of choosing it. */
import { useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect } from 'react'
import { useNavigate } from 'react-router'

import { fetchGameById } from '../../../shared/api/games/operations.ts'
import { GameCodec } from '../../../shared/api/games/records.ts'
import type { Game } from '../../../shared/api/games/records.ts'
import { right } from '../../../shared/core/result.ts'
import { cachedQuery, retried } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { keptByMember, useMember } from '../../foundation/state/state.ts'
import { menus } from '../../foundation/vocabulary/hub-routes.ts'
import { LastOpenNamespaceGameHelper } from './last-open-games.ts'

export const {
  load: loadUserSelectedGame,
  save: saveUserSelectedGame,
  forget: forgetUserSelectedGame,
} = keptByMember('user-selected-game', GameCodec)

interface Chooser extends Caller {
  namespace: string
  userId: string
}

const loadOfNamespace = async ({
  namespace,
  userId,
}: Omit<Chooser, 'apiAsyncParam'>): Promise<Game | null> => {
  const game = await loadUserSelectedGame(userId)
  return game?.organization.namespace === namespace ? game : null
}

const useStoredGame = cachedQuery('userSelectedGame', async (chooser: Chooser) =>
  right(await loadOfNamespace(chooser)),
)

/** The member's game in this namespace, as it was when they chose it; null when there is none. */
export function useSelectedGame() {
  const { user, namespace } = useMember()
  const { data, isPending, isPlaceholderData } = useStoredGame({ namespace, userId: user.userId })
  // Another namespace's game stays on show for a moment, but nothing may be asked about it.
  return { game: isPlaceholderData ? null : (data ?? null), isPending: isPending || isPlaceholderData }
}

/** Long enough to come from a list of games, which has just been read, to the game's first page. */
export const FRESH_MS = 5000

/** The same game as the backend has it now. Null also when it can be reached no more. */
export const useGameToReopen = cachedQuery(
  'gameToReopen',
  async ({ apiAsyncParam, ...chooser }: Chooser) => {
    const game = await loadOfNamespace(chooser)
    return game
      ? retried(fetchGameById)({ apiAsyncParam, namespace: chooser.namespace, gameId: game.id })
      : right(null)
  },
  { failsWith: 'null', freshForMs: FRESH_MS },
)

/** Tells the whole page which game is the member's. */
function useTellGame() {
  const { user, namespace } = useMember()
  const { userId } = user
  const client = useQueryClient()
  return useCallback(
    async (game: Game | null): Promise<void> => {
      for (const { key } of [useStoredGame, useGameToReopen]) {
        const queryKey = [...key, { namespace, userId }]
        // An answer that is still on its way is older than this choice.
        await client.cancelQueries({ queryKey })
        client.setQueryData(queryKey, game)
      }
    },
    [client, namespace, userId],
  )
}

/** From now on this is the member's game. */
export function useKeepGame() {
  const { user, namespace } = useMember()
  const { userId } = user
  const tellGame = useTellGame()
  return useCallback(
    async (game: Game): Promise<void> => {
      // Nobody waits for the disk: whoever reads there comes after what is written now.
      void saveUserSelectedGame(userId, game)
      void LastOpenNamespaceGameHelper.saveNamespaceSelectedGame({ namespace, userId, gameId: game.id })
      await tellGame(game)
    },
    [tellGame, namespace, userId],
  )
}

/** A colleague may rename the open game. Whoever reads it again passes its record on here. */
export function useRenewGame(now: Game | null | undefined): void {
  const { game } = useSelectedGame()
  const keepGame = useKeepGame()
  const isNewer = now?.id === game?.id && (now?.updated_at ?? '') > (game?.updated_at ?? '')
  useEffect(() => {
    if (isNewer && now) void keepGame(now)
  }, [isNewer, now, keepGame])
}

/** The game is no longer there to be worked on. */
export function useForgetGame() {
  const { user } = useMember()
  const tellGame = useTellGame()
  return (): void => {
    void forgetUserSelectedGame(user.userId)
    void tellGame(null)
  }
}

/** Every list of games ends here: the choice is kept, and the page of the games opens it. */
export function useChooseGame() {
  const keepGame = useKeepGame()
  const navigate = useNavigate()
  return async (game: Game): Promise<void> => {
    await keepGame(game)
    await navigate(menus.games)
  }
}

/** One game as the backend has it, for the address that names it. */
export const useGameById = cachedQuery('gameById', retried(fetchGameById))
