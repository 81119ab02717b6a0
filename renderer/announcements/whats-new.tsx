import { useState } from 'react'

import { calculateDaysDifference } from '../foundation/dates/dates.ts'
import { useMember } from '../foundation/state/state.ts'
import { useOnboardingInfo } from '../page-shell/data/onboarding.ts'
import { useSubscribedEvent } from '../page-shell/events/events.ts'
import { WhatsNewDialog } from '../widgets/screen/screen.ts'
import { whatsNewHelper } from './seen-news.ts'

const SHOWN_DAYS = 5

/** Opens by itself when there are release notes that the member has not seen. */
export function WhatsNewTrigger() {
  const { whatsNew } = useSubscribedEvent()
  const { isNeedSetupGameWizard } = useOnboardingInfo({ namespace: useMember().user.namespace })
  const [seen, setSeen] = useState(whatsNewHelper.getRemovedWhatsNew)

  const events = [...(whatsNew?.messageHistories?.data ?? []), ...(whatsNew?.messages ?? [])]
  const news = events.filter(
    ({ id, time }) => !seen.includes(id) && calculateDaysDifference(time) < SHOWN_DAYS,
  )
  if (news.length === 0 || isNeedSetupGameWizard) return null

  function close() {
    whatsNewHelper.setRemovedWhatsNew(news.map(({ id }) => id))
    setSeen(whatsNewHelper.getRemovedWhatsNew())
  }
  return <WhatsNewDialog onClose={close} />
}
