import { useState } from 'react'

import type { Event } from '../../../shared/api/crash-events/records.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { keepFocusHere } from '../../foundation/overlay/overlay.ts'
import { useCrashEvent } from '../../page-shell/data/replies/events.ts'
import { t } from '../../texts/texts.ts'
import { FailedState } from '../../widgets/screen/screen.ts'
import { EventDetails } from './event-details.tsx'
import { EventTabs } from './event-tabs.tsx'
import type { EventTabId } from './event-tabs.tsx'

interface CrashEventProps {
  namespace: string
  gameId: string
  /** As the list of its issue tells it. The rest is read here. */
  event: Event
}

/** One crash with all that the player's machine has sent along. Each event gets a view of its own. */
export function CrashEvent({ namespace, gameId, event }: CrashEventProps) {
  const asked = {
    namespace,
    gameId,
    gameVersionId: event.game_version_id,
    issueId: event.issue_id,
    eventId: event.id,
  }
  const [openId, setOpenId] = useState<EventTabId>('callStack')
  const { data: crash, error, fetchData, updateData } = useAnswer(useCrashEvent(), asked)
  if (error) {
    return (
      <FailedState
        error={error.error}
        label={t('data.label.crash')}
        onRefresh={() => void fetchData(asked)}
      />
    )
  }
  return (
    // Whoever is at the tabs already stays there when their content comes.
    <div style={{ display: 'contents' }} onFocus={keepFocusHere}>
      {crash ? (
        <EventDetails
          asked={asked}
          event={event}
          crash={crash}
          openId={openId}
          onOpen={setOpenId}
          onComment={(comment) => updateData({ ...crash, comment })}
        />
      ) : (
        <EventTabs openId={openId} onOpen={setOpenId} states={null} />
      )}
    </div>
  )
}
