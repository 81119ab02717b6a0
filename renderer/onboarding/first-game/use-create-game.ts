import { useState } from 'react'

import { createApiKey } from '../../../shared/api/config/operations.ts'
import type { ApiKey } from '../../../shared/api/config/records.ts'
import { createGame, fetchGamesList } from '../../../shared/api/games/operations.ts'
import { isLeft, mapRight } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { everyPage, makeOnce, once } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { describeEntryFailure } from '../entry-failure.ts'

interface MadeGame {
  id: string
  name: string
}

interface GameToMake extends Caller {
  namespace: string
  name: string
}

const createGameOnce = (game: GameToMake) =>
  makeOnce<MadeGame>({
    apiAsyncParam: game.apiAsyncParam,
    findAlike: async () =>
      mapRight(await everyPage(once(fetchGamesList))({ ...game, gameName: game.name }), (games) =>
        games.filter(({ name }) => name === game.name),
      ),
    make: () => once(createGame)(game),
  })

/** Creates a game and its first API key. The key is shown once and never stored. */
export function useCreateGame(namespace: string) {
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const { isBusy: isLoading, run } = useTask()
  const [data, setData] = useState<MadeGame | null>(null)
  const [apiKey, setApiKey] = useState<ApiKey | null>(null)
  const [error, setError] = useState<ExtendedFetchErrors | null>(null)

  /** If only the key has failed, another try with the same name uses the game that was already created. */
  async function findOrCreate(name: string) {
    if (data?.name === name) return data
    const made = await createGameOnce({ apiAsyncParam, namespace, name })
    if (!isLeft(made)) {
      setData(made.right)
      return made.right
    }
    setError(made.left)
    return null
  }
  const createNewGame = (name: string) =>
    run(async () => {
      setError(null)
      const game = await findOrCreate(name)
      if (!game) return
      const made = await once(createApiKey)({ apiAsyncParam, namespace, gameId: game.id, name })
      if (isLeft(made)) setError(made.left)
      else setApiKey(made.right)
    })
  return { data, apiKey, isLoading, errorMessage: error && describeEntryFailure(error), createNewGame }
}
