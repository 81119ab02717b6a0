import { isLeft } from '../../../shared/core/result.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { fetchGameListWithRetry } from '../../page-shell/data/calls/games.ts'
import { useOnboardingInfo } from '../../page-shell/data/onboarding.ts'
import { useKeepGame } from '../../page-shell/game-choice/game-choice.ts'
import { t } from '../../texts/texts.ts'
import { describeEntryFailure } from '../entry-failure.ts'
import { useTakeTour } from '../tour/use-take-tour.ts'

/** Opens the studio's demo game and starts the tour there. Returns a message for the member if that fails. */
export function useStartTour(namespace: string): () => Promise<string | null> {
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const { addTourStep, refetch } = useOnboardingInfo({ namespace })
  const keepGame = useKeepGame()
  const takeTour = useTakeTour()

  return async () => {
    const games = await fetchGameListWithRetry({ apiAsyncParam, namespace, offset: 0, limit: 20 })
    if (isLeft(games)) return describeEntryFailure(games.left)
    const demo = games.right.data.find(({ is_default }) => is_default)
    if (!demo) {
      return t('onboarding.addOnboarding.error.message.NoQuarkfall')
    }
    // Recorded only now, because this entry ends the welcome.
    const begun = await addTourStep('START')
    if (isLeft(begun)) return describeEntryFailure(begun.left)
    await keepGame(demo)
    if (!(await takeTour(demo.id))) return t('onboarding.addOnboarding.error.message')
    void refetch()
    return null
  }
}
