import { generatePath, useNavigate } from 'react-router'

import { useAPIAsyncParamContext } from '../../foundation/bridge/api-async-param.tsx'
import { useFilterTourStep, useMember } from '../../foundation/state/state.ts'
import { useOnboardingTourStep } from '../../foundation/tour/tour.ts'
import { gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import { findTourFilter } from './find-tour-filter.ts'

/** Starts the tour in a game. False if the studio does not answer, or if the component has unmounted. */
export function useTakeTour(): (gameId: string) => Promise<boolean> {
  const apiAsyncParam = useAPIAsyncParamContext()
  const { user, namespace } = useMember()
  const { updateFilterTourStep } = useFilterTourStep()
  const { setCurrentTourNumber } = useOnboardingTourStep()
  const navigate = useNavigate()

  return async (gameId) => {
    const filter = await findTourFilter({ apiAsyncParam, namespace, gameId }, user.userId)
    if (!filter) return false
    updateFilterTourStep(filter)
    setCurrentTourNumber(1)
    void navigate(generatePath(gamePath.channels, { gameId }))
    return true
  }
}
