import { useState } from 'react'
import { generatePath, Link, useParams } from 'react-router'

import type { HitchSession } from '../../../shared/api/hitches/records.ts'
import { getSortByParam } from '../../../shared/text/query.ts'
import { COMMON_FORMAT_TIMESTAMP_AM_PM, formatDate } from '../../foundation/dates/dates.ts'
import { cutLongText } from '../../foundation/helpers/helpers.ts'
import { useMember } from '../../foundation/state/state.ts'
import { hitchPath } from '../../foundation/vocabulary/hub-routes.ts'
import { TableHeadIds } from '../../foundation/vocabulary/table-head-ids.ts'
import { useHitchSessions } from '../../page-shell/data/replies/hitches.ts'
import { useQueryParams } from '../../page-shell/hooks/query-params.ts'
import { t } from '../../texts/texts.ts'
import {
  Badge,
  FilterBar,
  PageBody,
  PageTitle,
  PaginationNoTotalData,
  SearchInput,
} from '../../widgets/screen/screen.ts'
import { ShortId } from '../marks.tsx'
import { NarrowingMenu } from '../narrowing-menu.tsx'
import { ReportTable } from '../report-table.tsx'
import type { Column } from '../report-table.tsx'
import { deriveSessionStatus, formatDuration } from '../rules.ts'
import type { SessionStatus } from '../rules.ts'
import { SessionStatusBadge } from '../session-status-badge.tsx'
import { usePages } from '../use-pages.ts'
import styles from './sessions-list.module.css'
import { useToastOfError } from './use-toast-of-error.ts'

const kept: Record<SessionStatus | '', { has_hitch?: boolean; has_crash?: boolean }> = {
  '': {},
  clean: { has_hitch: false, has_crash: false },
  hasHitches: { has_hitch: true },
  crashed: { has_crash: true },
}

/** The list of a game's play sessions. */
export function SessionsListRoute() {
  const { gameId = '' } = useParams()
  return <SessionsListPage key={gameId} gameId={gameId} />
}

function SessionsListPage({ gameId }: { gameId: string }) {
  const { namespace } = useMember()
  const address = useQueryParams().search
  const [status, setStatus] = useState<SessionStatus | ''>('')
  const [search, setSearch] = useState('')
  const question = { ...kept[status], search: search || undefined, sortBy: getSortByParam(true, address) }
  const { page, changePage, ...rows } = usePages(question)
  const sessions = useHitchSessions({ namespace, gameId, ...question, ...rows })
  const failedText = t('sessionsList.error.loadFailed')
  useToastOfError(sessions.error, failedText)

  return (
    <PageBody
      foot={
        <PaginationNoTotalData
          paging={sessions.data?.paging}
          currentPage={page}
          isLoading={sessions.isPending}
          onChangePage={changePage}
        />
      }
    >
      <PageTitle title={t('sessionsList.pageTitle')} desc={t('sessionsList.pageTitleDescription')} />
      <FilterBar
        right={<SearchInput placeholder={t('sessionsList.search.placeholder')} search={setSearch} />}
      >
        <NarrowingMenu<SessionStatus>
          all={t('sessionsList.filter.all')}
          value={status}
          options={[
            { value: 'clean', label: t('sessionsList.filter.clean') },
            { value: 'hasHitches', label: t('sessionsList.filter.hasHitches') },
            { value: 'crashed', label: t('sessionsList.filter.crashed') },
          ]}
          onChoose={setStatus}
        />
      </FilterBar>
      <ReportTable
        question={{ ...question, page }}
        columns={makeColumns(gameId)}
        rows={sessions.data?.data}
        keyOf={({ id }) => id}
        query={sessions}
        failedText={failedText}
        emptyText={status || search ? t('sessionsList.empty.filtered') : t('sessionsList.empty.noData')}
      />
    </PageBody>
  )
}

const makeColumns = (gameId: string): Column<HitchSession>[] => [
  {
    id: TableHeadIds.sessionsListTable_status,
    title: t('sessionsList.columns.status'),
    className: `isBeforeName ${styles.status}`,
    cell: (session) => (
      <SessionStatusBadge status={deriveSessionStatus(session)} hitchCount={session.hitch_count} />
    ),
  },
  {
    id: TableHeadIds.sessionsListTable_sessionId,
    title: t('sessionsList.columns.sessionId'),
    className: styles.id,
    cell: ({ id: sessionId }) => (
      <Link to={generatePath(hitchPath.session, { gameId, sessionId })}>
        <ShortId isChip id={sessionId} />
      </Link>
    ),
  },
  {
    id: TableHeadIds.sessionsListTable_user,
    title: t('sessionsList.columns.user'),
    cell: ({ user_name }) => cutLongText(user_name),
  },
  {
    id: TableHeadIds.sessionsListTable_duration,
    title: t('sessionsList.columns.duration'),
    sortKey: 'duration_seconds',
    className: `isNumber ${styles.figure}`,
    cell: ({ duration_seconds }) => formatDuration(duration_seconds),
  },
  {
    id: TableHeadIds.sessionsListTable_hitches,
    title: t('sessionsList.columns.hitches'),
    sortKey: 'hitch_count',
    className: `isNumber isTertiary ${styles.figure}`,
    cell: ({ hitch_count: count }) =>
      count > 0 ? <Badge type="warning">{count}</Badge> : <span className={styles.quiet}>0</span>,
  },
  {
    id: TableHeadIds.sessionsListTable_build,
    title: t('sessionsList.columns.build'),
    className: styles.build,
    cell: ({ build_name, build_id }) => cutLongText(build_name) || build_id.slice(0, 8),
  },
  {
    id: TableHeadIds.sessionsListTable_startedAt,
    title: t('sessionsList.columns.startedAt'),
    className: styles.time,
    cell: ({ started_at }) => formatDate(started_at, COMMON_FORMAT_TIMESTAMP_AM_PM) || '-',
  },
]
