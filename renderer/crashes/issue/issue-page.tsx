import { useParams } from 'react-router'

import type { Event } from '../../../shared/api/crash-events/records.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useIssue } from '../../page-shell/data/replies/crashes.ts'
import { useIssueEvents } from '../../page-shell/data/replies/events.ts'
import { t } from '../../texts/texts.ts'
import { FailedState, LoadingState, PageBody } from '../../widgets/screen/screen.ts'
import { CrashEventView } from '../event/event.tsx'
import { EventSidebar } from './event-sidebar.tsx'
import { IssueInfo } from './issue-info.tsx'
import { useIssueQuery } from './issue-query.ts'
import styles from './issue.module.css'
import { useAssistantView, useOpenEvent } from './use-open-event.ts'

/** The page of an issue, with its affected versions and users and all its crashes. */
export function IssuePage() {
  const { gameId = '', issueId = '' } = useParams()
  // The key resets all state when another issue opens.
  return <Issue key={issueId} gameId={gameId} issueId={issueId} />
}

function Issue({ gameId, issueId }: { gameId: string; issueId: string }) {
  const { namespace } = useMember()
  const asked = { namespace, gameId, issueId }
  const issue = useAnswer(useIssue(), asked)
  return (
    <PageBody>
      <IssueInfo {...asked} issue={issue.data} isFetching={issue.isFetching} />
      <div className={styles.body}>
        {issue.error ? (
          <FailedState
            error={issue.error.error}
            label={t('data.label.crash')}
            onRefresh={() => void issue.fetchData(asked)}
          />
        ) : (
          <Events {...asked} />
        )}
      </div>
    </PageBody>
  )
}

interface EventsProps {
  namespace: string
  gameId: string
  issueId: string
}

function Events(asked: EventsProps) {
  const { versionId, startTime, endTime, change } = useIssueQuery()
  const events = useIssueEvents({
    ...asked,
    ...(versionId && { gameVersionId: versionId }),
    ...(startTime && { startTime }),
    ...(endTime && { endTime }),
  })
  const { event, isLooking } = useOpenEvent(events)
  useAssistantView(event)
  return (
    <>
      <EventSidebar
        events={events}
        openId={event?.id}
        onSelectEvent={({ id: eventId }: Event) => change({ eventId })}
      />
      <section className={styles.event}>
        {event ? (
          <CrashEventView key={event.id} namespace={asked.namespace} gameId={asked.gameId} event={event} />
        ) : (
          isLooking && <LoadingState />
        )}
      </section>
    </>
  )
}
