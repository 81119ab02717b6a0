import { useState } from 'react'

import { useTask } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useOnboardingTourStep } from '../../foundation/tour/tour.ts'
import { useOnboardingInfo } from '../../page-shell/data/onboarding.ts'
import { lazily, WhenLoaded } from '../../page-shell/page-feature.tsx'
import { useResumedTour } from './use-resumed-tour.ts'
import { useStartTour } from './use-start-tour.ts'

const OnboardingWelcomeDialog = lazily(
  () => import('./onboarding-welcome-dialog.tsx'),
  'OnboardingWelcomeDialog',
)

/** Greets members who are new to a studio, and leads them around it. */
export function Welcome({ namespace }: { namespace: string }) {
  const { isNeedShowWelcome, isNeedShowTour, addTourStep, refetch } = useOnboardingInfo({ namespace })
  const { currentTourNumber, totalTourStep } = useOnboardingTourStep()
  const { isBusy, run } = useTask()
  const [state, setState] = useState<'new' | 'failed' | 'closed'>('new')
  const startTour = useStartTour(namespace)
  const notify = useNotify()
  useResumedTour(isNeedShowTour)

  // Guests have no steps in the tour.
  const isWelcome = isNeedShowWelcome && state !== 'closed' && totalTourStep > 0
  if ((!isWelcome && !isBusy) || currentTourNumber > 0) return null

  const start = async () => {
    const failure = await startTour()
    if (!failure) return
    notify.warn(failure)
    setState('failed')
  }
  async function close() {
    setState('closed')
    await addTourStep('FINISH')
    await refetch()
  }
  return (
    <WhenLoaded>
      <OnboardingWelcomeDialog
        isLoading={isBusy}
        onStartQuickTour={() => run(start)}
        // If the tour cannot start, for example without a demo game, the dialog can be closed.
        onClose={state === 'failed' && !isBusy ? () => void close() : undefined}
      />
    </WhenLoaded>
  )
}
