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

/** Makes the game of the address the member's, and follows what colleagues do with it while it is open. */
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

  // Once it was open, another one is chosen only by the member, who is about to leave this address.
  const isWanted = !isPending && !isOpen && !wasOpen
  // A colleague may have deleted it, or it is out of reach for a moment.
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

/** The pages of a game that a colleague has deleted are the first to find nothing. */
function useReadAgainOnceMissed(): void {
  const client = useQueryClient()
  useEffect(
    () =>
      fetchGuardEvents.subscribe('error', (missed) => {
        if (!isNotFound(missed)) return
        // Some things are missing every day, and by the dozen.
        const isDoubtful = (query: Query) => query.isStaleByTime(FRESH_MS)
        void client.refetchQueries(
          { queryKey: useGameToReopen.key, type: 'active', predicate: isDoubtful },
          { cancelRefetch: false },
        )
      }),
    [client],
  )
}
