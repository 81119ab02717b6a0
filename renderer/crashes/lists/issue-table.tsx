import clsx from 'clsx'
import { generatePath, Link } from 'react-router'

import type { GameIssue } from '../../../shared/api/crash-issues/records.ts'
import { formatNumber } from '../../../shared/text/numbers.ts'
import { getSortByParamKey } from '../../../shared/text/query.ts'
import type { HookError } from '../../foundation/backend/backend.ts'

import { cutLongText } from '../../foundation/helpers/helpers.ts'
import { countOffset } from '../../foundation/page-utilities/page-utilities.tsx'
import { CLICK_DATA_ATTRIBUTE, CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { crashPath } from '../../foundation/vocabulary/hub-routes.ts'
import { TableHeadIds } from '../../foundation/vocabulary/table-head-ids.ts'
import { CheckCircleIcon } from '../../icons/app/app-icons.ts'
import { AnalyzeCrash } from '../../page-shell/frame/places.ts'
import { t } from '../../texts/texts.ts'
import {
  Badge,
  FailedState,
  InfoTableHeader,
  ScrollTable,
  SortHead,
  TableCell,
  TableControlHookContext,
  TableHeader,
  TimeZoneTooltip,
  TwoLines,
  useTableControl,
} from '../../widgets/screen/screen.ts'
import { SEARCH_PAGINATION_LIMIT, useCrashQuery } from '../crash-query.ts'
import { TopFrame } from '../top-frame.tsx'
import { useCanAnalyze } from '../use-can-analyze.ts'
import { Day } from './day.tsx'
import styles from './lists.module.css'
import { useFindFirstEvent } from './use-find-first-event.ts'

interface CrashIssueTableProps {
  gameId: string
  issues: readonly GameIssue[]
  error: HookError | null
  isFetching: boolean
  onRefresh(): void
}

export function CrashIssueTable({ gameId, issues, error, isFetching, onRefresh }: CrashIssueTableProps) {
  const control = useTableControl()
  const canAnalyze = useCanAnalyze()
  const { page, search } = useCrashQuery()
  const findFirstEvent = useFindFirstEvent(gameId)
  const sortedBy = getSortByParamKey(search)
  const first = countOffset(page, SEARCH_PAGINATION_LIMIT) + 1
  const hasRows = issues.length > 0 && !error
  return (
    <TableControlHookContext value={control}>
      <ScrollTable
        rowSize="large"
        isLoading={isFetching && !hasRows}
        isFetching={isFetching}
        isTableDataExist={hasRows}
        errorMessage={
          error && <FailedState error={error.error} label={t('data.label.crash')} onRefresh={onRefresh} />
        }
        tableHead={() => <Head canAnalyze={canAnalyze} />}
        tableContent={() =>
          issues.map((issue, at) => (
            <IssueRow
              key={issue.issue_id}
              gameId={gameId}
              issue={issue}
              number={first + at}
              sortedBy={sortedBy}
              findEvent={canAnalyze ? () => findFirstEvent(issue.issue_id) : undefined}
            />
          ))
        }
      />
    </TableControlHookContext>
  )
}

interface SortColumn {
  sortKey: string
  id: string
  title(): string
  width: number
  look?: string
  hasDates?: boolean
}

const sortColumns: SortColumn[] = [
  {
    sortKey: 'crashes',
    id: TableHeadIds.crashIssuePageTable_events,
    title: () => t('crashIssuePage.table.events'),
    width: 96,
    look: 'isNumber',
  },
  {
    sortKey: 'users',
    id: TableHeadIds.crashIssuePageTable_users,
    title: () => t('crashIssuePage.table.users'),
    width: 88,
    look: 'isNumber',
  },
  {
    sortKey: 'issueCreatedAt',
    id: TableHeadIds.crashIssuePageTable_firstSeen,
    title: () => t('crashIssuePage.table.firstSeen'),
    width: 136,
    look: 'isSecondary',
    hasDates: true,
  },
  {
    sortKey: 'lastAppearTime',
    id: TableHeadIds.crashIssuePageTable_lastSeen,
    title: () => t('crashIssuePage.table.lastSeen'),
    width: 112,
    look: 'isTertiary',
  },
]

const Head = ({ canAnalyze }: { canAnalyze: boolean }) => (
  <tr>
    <TableHeader
      className="isNumber isSecondary"
      style={{ width: 48 }}
      resizableId={TableHeadIds.crashIssuePageTable_number}
    >
      #
    </TableHeader>
    <TableHeader resizableId={TableHeadIds.crashIssuePageTable_crash}>
      {t('crashIssuePage.table.crashIssue')}
    </TableHeader>
    {sortColumns.map((column) => (
      <IssueSortHead key={column.sortKey} {...column} />
    ))}
    <TableHeader
      className="isSecondary"
      style={{ width: 72 }}
      resizableId={TableHeadIds.crashIssuePageTable_type}
    >
      {t('crashIssuePage.table.type')}
    </TableHeader>
    {canAnalyze && (
      <TableHeader className={styles.analyze} resizableId={TableHeadIds.crashIssuePageTable_action}>
        {t('crashIssuePage.table.action')}
      </TableHeader>
    )}
  </tr>
)

function IssueSortHead({ sortKey, id, title, width, look, hasDates }: SortColumn) {
  const { change } = useCrashQuery()
  return (
    <SortHead
      sortKey={sortKey}
      className={look}
      style={{ width }}
      resizableId={id}
      onSort={(query) => change({ sortBy: query.get('sortBy') ?? '' })}
      after={
        hasDates && (
          <InfoTableHeader>
            <TimeZoneTooltip />
          </InfoTableHeader>
        )
      }
    >
      {title()}
    </SortHead>
  )
}

interface IssueRowProps {
  gameId: string
  issue: GameIssue
  number: number
  sortedBy: string
  /** Returns the crash that the assistant should analyze. Undefined without an assistant. */
  findEvent: (() => ReturnType<ReturnType<typeof useFindFirstEvent>>) | undefined
}

function IssueRow({ gameId, issue, number, sortedBy, findEvent }: IssueRowProps) {
  const { issue_id: issueId, exception_message: message, game_version_id: versionId, is_live: isLive } = issue
  const isResolved = issue.status.is_resolved
  const lookOf = (sortKey: string) => ({ columnStylingTag: sortKey, isSortActive: sortKey === sortedBy })
  return (
    <tr className={clsx(isResolved && styles.resolved)}>
      <TableCell className="isNumber isSecondary isBeforeName">{number}</TableCell>
      <TableCell>
        <TwoLines
          second={
            <TopFrame
              frame={issue.callstack}
              icon={isResolved ? <CheckCircleIcon size={14} className={styles.done} /> : undefined}
            />
          }
        >
          <Link
            to={{
              pathname: generatePath(crashPath.issue, { gameId, issueId }),
              search: new URLSearchParams({ versionId }).toString(),
            }}
            {...{ [CLICK_DATA_ATTRIBUTE]: CLICK_DATA_EVENTS.GAME_CRASH_DETAIL }}
          >
            {cutLongText(message) || issueId}
          </Link>
        </TwoLines>
      </TableCell>
      <TableCell className={clsx('isNumber', styles.fades)} tableControlConfig={lookOf('crashes')}>
        {formatNumber(issue.crashes)}
      </TableCell>
      <TableCell className={clsx('isNumber', styles.fades)} tableControlConfig={lookOf('users')}>
        {formatNumber(issue.users)}
      </TableCell>
      <TableCell className={clsx('isSecondary', styles.fades)} tableControlConfig={lookOf('issueCreatedAt')}>
        <Day time={issue.issue_created_at} />
      </TableCell>
      <TableCell className={clsx('isTertiary', styles.fades)} tableControlConfig={lookOf('lastAppearTime')}>
        <Day time={issue.last_appear_time} />
      </TableCell>
      <TableCell className="isSecondary">
        <Badge type={isLive ? 'success' : 'default'}>
          {isLive ? t('crashIssuePage.table.type.live') : t('crashIssuePage.table.type.dev')}
        </Badge>
      </TableCell>
      {findEvent && (
        <TableCell className={styles.analyze}>
          <AnalyzeCrash issueId={issueId} message={message} find={findEvent} />
        </TableCell>
      )}
    </tr>
  )
}
