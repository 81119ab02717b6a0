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
  /** The crash from the issue's list. This component loads the remaining details. */
  event: Event
}

/** The details of one crash, with everything that the player's machine has sent. */
export function CrashEventView({ namespace, gameId, event }: CrashEventProps) {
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
    // Keeps the keyboard focus on the tabs when the details have loaded and replace them.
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
