import { useQueryClient } from '@tanstack/react-query'
import type { Query } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'

import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { fetchGuardEvents } from '../../../shared/request/guards.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { useMember } from '../../foundation/state/state.ts'
import {
  FRESH_MS,
  useForgetGame,
  useGameById,
  useGameToReopen,
  useKeepGame,
  useRenewGame,
  useSelectedGame,
} from './selected-game.ts'

const isNotFound = (failure: ExtendedFetchErrors): boolean =>
  ExtendedFetchErrorsHelper.matchHTTPError(failure, StatusCodes.NOT_FOUND)

/** Makes the game in the address the member's game, and notices when a colleague renames or deletes it. */
export function useGameOfAddress(gameId: string) {
  const { user, namespace } = useMember()
  const { game, isPending } = useSelectedGame()
  const isOpen = game?.id === gameId
  const [opened, setOpened] = useState({ gameId: '', namespace })
  const wasOpen = opened.gameId === gameId
  if (isOpen && !wasOpen) setOpened({ gameId, namespace })

  const now = useGameToReopen({ namespace, userId: user.userId, enabled: isOpen })
  useRenewGame(now.data)
  useReadAgainOnceMissed()

  // Once the game was open, only the choice of another game closes it. The member is about to leave this address then.
  const isWanted = !isPending && !isOpen && !wasOpen
  // Either a colleague has deleted the game or it can't be reached for a moment.
  const isDoubted = now.data === null && wasOpen && opened.namespace === namespace
  const isSought = isWanted || isDoubted
  const { data, error, refetch } = useGameById({ namespace, gameId, enabled: isSought })

  const isGone = isDoubted && error !== null && isNotFound(error.error)
  const forgetGame = useEffectEvent(useForgetGame())
  useEffect(() => {
    if (isGone) forgetGame()
  }, [isGone])

  const isFound = isSought && !isOpen && !error && data?.id === gameId
  const keepGame = useKeepGame()
  useEffect(() => {
    if (isFound) void keepGame(data)
  }, [isFound, data, keepGame])

  return { isOpen, error, refetch }
}

/** When any request gets "not found", this checks whether a colleague has deleted the open game. */
function useReadAgainOnceMissed(): void {
  const client = useQueryClient()
  useEffect(
    () =>
      fetchGuardEvents.subscribe('error', (missed) => {
        if (!isNotFound(missed)) return
        // Some things are always missing, often dozens at once, so a game that was checked a moment ago isn't checked
        // again.
        const isDoubtful = (query: Query) => query.isStaleByTime(FRESH_MS)
        void client.refetchQueries(
          { queryKey: useGameToReopen.key, type: 'active', predicate: isDoubtful },
          { cancelRefetch: false },
        )
      }),
    [client],
  )
}
