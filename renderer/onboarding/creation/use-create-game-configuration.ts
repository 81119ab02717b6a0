import { useState } from 'react'

import { createApiKey } from '../../../shared/api/config/operations.ts'
import type { ApiKey } from '../../../shared/api/config/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { once, onlyAs } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useMember } from '../../foundation/state/state.ts'
import { useReadSetupsAgain } from '../../page-shell/data/onboarding.ts'
import type { CreatedGame, GamePlan } from './make-game.ts'
import type { SetupDesk } from './setup-desk.ts'

/** Holds the only copy of the key, which is shown once and never saved. */
export interface CreatedApiKey {
  isCreatingAPIkey: boolean
  data?: ApiKey
  error?: ExtendedFetchErrors
}

type Run =
  | { phase: 'idle' }
  | { phase: 'running' }
  | { phase: 'failed'; message: string }
  | ({ phase: 'done' } & CreatedGame)

/** The last step of the wizard. Each retry starts from the beginning. */
export function useCreateGameConfiguration({ desk, ...plan }: GamePlan & { desk: SetupDesk }) {
  const { namespace } = plan
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const caller = onlyAs(useMember().user.userId, { apiAsyncParam })
  const readSetupsAgain = useReadSetupsAgain()
  const [run, setRun] = useState<Run>({ phase: 'idle' })
  const [createdApiKey, setCreatedApiKey] = useState<CreatedApiKey | null>(null)

  async function handleCreateApiKey(gameId: string, name: string): Promise<void> {
    setCreatedApiKey({ isCreatingAPIkey: true })
    const made = await once(createApiKey)({ ...caller, namespace, gameId, name })
    setCreatedApiKey({
      isCreatingAPIkey: false,
      ...(isLeft(made) ? { error: made.left } : { data: made.right }),
    })
  }
  async function onCreateGameConfiguration(): Promise<void> {
    setRun({ phase: 'running' })
    const made = await desk.create(plan, ({ id, name }) => handleCreateApiKey(id, name))
    void readSetupsAgain()
    setRun(isLeft(made) ? { phase: 'failed', message: made.left } : { phase: 'done', ...made.right })
  }
  return {
    isLoading: run.phase === 'running',
    errorMessage: run.phase === 'failed' ? run.message : '',
    /** Null until the whole game is made. */
    created: run.phase === 'done' ? run : null,
    createdApiKey,
    handleCreateApiKey,
    onCreateGameConfiguration,
    resetState: () => setRun({ phase: 'idle' }),
  }
}
