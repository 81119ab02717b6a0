import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'

import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useMember } from '../../foundation/state/state.ts'
import { useReadSetupsAgain } from '../../page-shell/data/onboarding.ts'
import { useGameListSystem } from '../../page-shell/game-choice/game-list-system.ts'
import { makeSetupDesk } from './setup-desk.ts'

/** `isTidy` is false until the page has tried to delete what an earlier one has left half made. */
export function useSetupDesk() {
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const { userId } = useMember().user
  const client = useQueryClient()
  const readSetupsAgain = useReadSetupsAgain()
  const [isTidy, setIsTidy] = useState(false)
  const [desk] = useState(() =>
    makeSetupDesk({
      apiAsyncParam,
      userId,
      onTakenBack() {
        void readSetupsAgain()
        void client.invalidateQueries({ queryKey: useGameListSystem.key })
      },
    }),
  )
  useEffect(() => {
    void desk.resume().finally(() => setIsTidy(true))
    return desk.stop
  }, [desk])
  return { desk, isTidy }
}
