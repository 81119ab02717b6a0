import { useEffect, useEffectEvent, useState } from 'react'
import { useMatch } from 'react-router'

import { useOnboardingTourStep } from '../../foundation/tour/tour.ts'
import { openGame } from '../../foundation/vocabulary/hub-routes.ts'
import { useTakeTour } from '../tour/use-take-tour.ts'

/**
 * Restarts a tour that was left unfinished when the hub ended, as soon as a game is open. Only once, since the studio
 * may have failed to record its end.
 */
export function useResumedTour(isUnfinished: boolean): void {
  const { currentTourNumber, totalTourStep } = useOnboardingTourStep()
  const takeTour = useTakeTour()
  const gameId = useMatch(`${openGame}/*`)?.params.gameId
  const [wasShown, setWasShown] = useState(false)
  const isShown = isUnfinished && (wasShown || currentTourNumber > 0)
  if (isShown !== wasShown) setWasShown(isShown)

  const isDue = isUnfinished && !isShown && totalTourStep > 0 && gameId !== undefined
  const resume = useEffectEvent(() => gameId && void takeTour(gameId))
  useEffect(() => {
    if (isDue) resume()
  }, [isDue])
}
