/** The game that the member works on, and hooks to change it. */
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

/** The member's game in this namespace, as stored when they chose it, or null. */
export function useSelectedGame() {
  const { user, namespace } = useMember()
  const { data, isPending, isPlaceholderData } = useStoredGame({ namespace, userId: user.userId })
  // Placeholder data may be the game of another namespace, which must not be used in requests.
  return { game: isPlaceholderData ? null : (data ?? null), isPending: isPending || isPlaceholderData }
}

/** Long enough to open a game from a list that has just loaded, without requesting the game again. */
export const FRESH_MS = 5000

/** The current record of the member's game. Null if there is none or it can't be reached. */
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

/** Updates the member's game in all caches, so that the whole page shows it. */
function useTellGame() {
  const { user, namespace } = useMember()
  const { userId } = user
  const client = useQueryClient()
  return useCallback(
    async (game: Game | null): Promise<void> => {
      for (const { key } of [useStoredGame, useGameToReopen]) {
        const queryKey = [...key, { namespace, userId }]
        // A response that is still on its way would overwrite this choice with older data.
        await client.cancelQueries({ queryKey })
        client.setQueryData(queryKey, game)
      }
    },
    [client, namespace, userId],
  )
}

/** Makes a game the member's game, and stores it. */
export function useKeepGame() {
  const { user, namespace } = useMember()
  const { userId } = user
  const tellGame = useTellGame()
  return useCallback(
    async (game: Game): Promise<void> => {
      // Don't wait for the disk. Later reads are queued behind these writes.
      void saveUserSelectedGame(userId, game)
      void LastOpenNamespaceGameHelper.saveNamespaceSelectedGame({ namespace, userId, gameId: game.id })
      await tellGame(game)
    },
    [tellGame, namespace, userId],
  )
}

/** Takes a newer record of the open game, which a colleague may have renamed. */
export function useRenewGame(now: Game | null | undefined): void {
  const { game } = useSelectedGame()
  const keepGame = useKeepGame()
  const isNewer = now?.id === game?.id && (now?.updated_at ?? '') > (game?.updated_at ?? '')
  useEffect(() => {
    if (isNewer && now) void keepGame(now)
  }, [isNewer, now, keepGame])
}

/** Removes the member's game, because it no longer exists. */
export function useForgetGame() {
  const { user } = useMember()
  const tellGame = useTellGame()
  return (): void => {
    void forgetUserSelectedGame(user.userId)
    void tellGame(null)
  }
}

/** For lists of games: stores the choice, then goes to the page that opens it. */
export function useChooseGame() {
  const keepGame = useKeepGame()
  const navigate = useNavigate()
  return async (game: Game): Promise<void> => {
    await keepGame(game)
    await navigate(menus.games)
  }
}

/** The current record of any game, used for the one in the address. */
export const useGameById = cachedQuery('gameById', retried(fetchGameById))
