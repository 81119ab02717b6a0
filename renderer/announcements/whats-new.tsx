import { useState } from 'react'

import { buildSettings } from '../../shared/build-settings.ts'
import { calculateDaysDifference } from '../foundation/dates/dates.ts'
import { useMember } from '../foundation/state/state.ts'
import { useOnboardingTourStep } from '../foundation/tour/tour.ts'
import { useOnboardingInfo } from '../page-shell/data/onboarding.ts'
import { useSubscribedEvent } from '../page-shell/events/events.ts'
import { WhatsNewDialog } from '../widgets/screen/screen.ts'
import { whatsNewHelper } from './seen-news.ts'

const SHOWN_DAYS = 5

/** Whether the member still has to go through the welcome, the tour or the game set-up. News waits until then. */
function useHasFirstSteps(): boolean {
  const { user, namespace } = useMember()
  const { isNeedSetupGameWizard } = useOnboardingInfo({ namespace: user.namespace })
  const { isNeedShowWelcome, isNeedShowTour } = useOnboardingInfo({ namespace })
  const { totalTourStep } = useOnboardingTourStep()
  return isNeedSetupGameWizard || (totalTourStep > 0 && (isNeedShowWelcome || isNeedShowTour))
}

/** Opens the news if there are release notes that the member has not seen. */
export function WhatsNewTrigger() {
  const { whatsNew } = useSubscribedEvent()
  const hasFirstSteps = useHasFirstSteps()
  const [seen, setSeen] = useState(whatsNewHelper.getRemovedWhatsNew)

  const events = [...(whatsNew?.messageHistories?.data ?? []), ...(whatsNew?.messages ?? [])]
  const news = events.filter(
    ({ id, time }) => !seen.includes(id) && calculateDaysDifference(time) < SHOWN_DAYS,
  )
  if (news.length === 0 || hasFirstSteps || !buildSettings.links.releaseNotes) return null

  function close() {
    whatsNewHelper.setRemovedWhatsNew(news.map(({ id }) => id))
    setSeen(whatsNewHelper.getRemovedWhatsNew())
  }
  return <WhatsNewDialog onClose={close} />
}
