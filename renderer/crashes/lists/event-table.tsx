import { generatePath, Link } from 'react-router'

import type { Event } from '../../../shared/api/crash-events/records.ts'
import { THIRD_PARTY_PLATFORM_ID } from '../../../shared/api/linked-accounts/records.ts'
import type { Issue } from '../../../shared/api/crash-issues/records.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { useCorelibState } from '../../foundation/hooks/hooks.ts'
import { cutLongText } from '../../foundation/helpers/helpers.ts'
import { DesktopChecker, PlatformSymbol } from '../../foundation/platforms/platforms.ts'
import { crashPath } from '../../foundation/vocabulary/hub-routes.ts'
import { TableHeadIds } from '../../foundation/vocabulary/table-head-ids.ts'
import { consolePath } from '../../foundation/vocabulary/web-console-routes.ts'
import { AnalyzeCrash } from '../../page-shell/frame/places.ts'
import { t } from '../../texts/texts.ts'
import { JiraTicketLink } from '../../tickets/tickets.tsx'
import {
  AffectedUserLink,
  ExternalLink,
  FailedState,
  InfoTableHeader,
  ScrollTable,
  TableCell,
  TableHeader,
  TimeZoneTooltip,
  TwoLines,
} from '../../widgets/screen/screen.ts'
import { TopFrame } from '../top-frame.tsx'
import { useCanAnalyze } from '../use-can-analyze.ts'
import { Day } from './day.tsx'
import styles from './lists.module.css'
import type { IssuesOfEvents } from './use-issues-of-events.ts'

interface CrashEventTableProps {
  namespace: string
  gameId: string
  events: readonly Event[]
  /** A crash is listed only after its issue has loaded. */
  issues: IssuesOfEvents
  error: HookError | null
  isFetching: boolean
  onRefresh(): void
}

export function CrashEventTable(props: CrashEventTableProps) {
  const { namespace, gameId, events, issues, error, isFetching, onRefresh } = props
  const canAnalyze = useCanAnalyze()
  const hasTickets = !DesktopChecker.isDesktopApp()
  const shown = events.flatMap((event) => {
    const issue = issues.get(event.issue_id)?.data
    return issue ? { event, issue } : []
  })
  const isReading = isFetching || events.some(({ issue_id: issueId }) => !issues.has(issueId))
  const unread = events.map(({ issue_id: issueId }) => issues.get(issueId)?.error).find(Boolean)
  const failure = error?.error ?? (shown.length === 0 && !isReading ? unread : undefined)
  return (
    <ScrollTable
      rowSize="large"
      isLoading={isReading && shown.length === 0}
      isFetching={isReading}
      isTableDataExist={shown.length > 0 && !error}
      errorMessage={
        failure && <FailedState error={failure} label={t('data.label.crash')} onRefresh={onRefresh} />
      }
      tableHead={() => <Head hasTickets={hasTickets} canAnalyze={canAnalyze} />}
      tableContent={() =>
        shown.map(({ event, issue }) => (
          <tr key={event.id}>
            <EventCells gameId={gameId} event={event} />
            {hasTickets && (
              <TableCell>
                <Ticket namespace={namespace} issue={issue} />
              </TableCell>
            )}
            {canAnalyze && (
              <TableCell className={styles.analyze}>
                <AnalyzeCrash
                  issueId={event.issue_id}
                  message={event.exception_message}
                  find={async () => ({ versionId: event.game_version_id, eventId: event.id })}
                />
              </TableCell>
            )}
          </tr>
        ))
      }
    />
  )
}

const Head = ({ hasTickets, canAnalyze }: { hasTickets: boolean; canAnalyze: boolean }) => (
  <tr>
    <TableHeader resizableId={TableHeadIds.crashEventPageTable_event}>
      {t('crashEventTable.table.event')}
    </TableHeader>
    <TableHeader
      className="isTertiary"
      style={{ width: 200 }}
      resizableId={TableHeadIds.crashEventPageTable_usersAffected}
    >
      {t('crashEventTable.table.usersAffected')}
    </TableHeader>
    <TableHeader
      className="isSecondary"
      style={{ width: 200 }}
      resizableId={TableHeadIds.crashEventPageTable_platform}
    >
      {t('crashEventTable.table.platformVersion')}
    </TableHeader>
    <TableHeader style={{ width: 148 }} resizableId={TableHeadIds.crashEventPageTable_date}>
      {t('crashEventTable.table.dateOccurrence')}
      <InfoTableHeader>
        <TimeZoneTooltip />
      </InfoTableHeader>
    </TableHeader>
    {hasTickets && (
      <TableHeader style={{ width: 140 }} resizableId={TableHeadIds.crashEventPageTable_jiraTicket}>
        {t('crashEventPage.table.jiraTicket')}
      </TableHeader>
    )}
    {canAnalyze && (
      <TableHeader className={styles.analyze} resizableId={TableHeadIds.crashEventPageTable_action}>
        {t('crashEventTable.table.analyze')}
      </TableHeader>
    )}
  </tr>
)

function EventCells({ gameId, event }: { gameId: string; event: Event }) {
  const { baseUrl } = useCorelibState().corelibState
  const { id: eventId, issue_id: issueId, game_version_id: versionId, callstack } = event
  const version = `${baseUrl}${generatePath(consolePath.version, { gameId: event.game_id, versionId })}`
  return (
    <>
      <TableCell>
        <TwoLines second={callstack.line_number > 0 && <TopFrame frame={callstack} />}>
          <Link
            to={{
              pathname: generatePath(crashPath.issue, { gameId, issueId }),
              search: new URLSearchParams({ eventId, versionId }).toString(),
            }}
          >
            {cutLongText(event.exception_message) || eventId}
          </Link>
        </TwoLines>
      </TableCell>
      <TableCell className="isTertiary">
        <AffectedUserLink
          gameId={event.game_id}
          computerName={event.computer_name}
          userName={event.user_name}
          userId={event.user_id}
        />
      </TableCell>
      <TableCell className="isSecondary">
        <span className={styles.platform}>
          <PlatformSymbol platform={event.platform_name} />
          <ExternalLink to={version} isExternal={DesktopChecker.isDesktopApp()}>
            {event.game_version_name}
          </ExternalLink>
        </span>
      </TableCell>
      <TableCell className={styles.quiet}>
        <Day time={event.time_occurrence} />
      </TableCell>
    </>
  )
}

const trackers: readonly string[] = [THIRD_PARTY_PLATFORM_ID.atlassian, THIRD_PARTY_PLATFORM_ID.jiraserver]

const Ticket = ({ namespace, issue }: { namespace: string; issue: Issue }) =>
  issue.third_party_issue_url &&
  trackers.includes(issue.third_party_platform_name) && (
    <JiraTicketLink
      namespace={namespace}
      thirdPartyIssueKey={issue.third_party_issue_key}
      thirdPartyIssueUrl={issue.third_party_issue_url}
    />
  )
