import { useState } from 'react'
import { generatePath, Link } from 'react-router'

import type { Bottleneck, HitchListItem } from '../../../shared/api/hitches/records.ts'
import { getSortByParam } from '../../../shared/text/query.ts'
import { COMMON_FORMAT_TIMESTAMP_AM_PM, formatDate } from '../../foundation/dates/dates.ts'
import { cutLongText } from '../../foundation/helpers/helpers.ts'
import { useMember } from '../../foundation/state/state.ts'
import { hitchPath } from '../../foundation/vocabulary/hub-routes.ts'
import { TableHeadIds } from '../../foundation/vocabulary/table-head-ids.ts'
import { useAggregatedHitches, useHitchList } from '../../page-shell/data/replies/hitches.ts'
import { useQueryParams } from '../../page-shell/hooks/query-params.ts'
import { t } from '../../texts/texts.ts'
import { Button, PageFoot, PaginationNoTotalData } from '../../widgets/screen/screen.ts'
import { HitchDrawer } from '../inspector/hitch-drawer.tsx'
import { BottleneckBadge, Fps, LevelName, Milliseconds, ShortId } from '../marks.tsx'
import { NarrowingMenu } from '../narrowing-menu.tsx'
import { ReportTable } from '../report-table.tsx'
import type { Column } from '../report-table.tsx'
import { usePages } from '../use-pages.ts'
import { HitchFilters, useHitchFilters } from './hitch-filters.tsx'
import styles from './lists.module.css'

/** The tab with all hitches of a game. */
export function HitchListPage({ gameId }: { gameId: string }) {
  const { namespace } = useMember()
  const { search, getSearchQueryStringValue } = useQueryParams()
  const filtering = useHitchFilters(getSearchQueryStringValue('dates'))
  const { filters, change } = filtering
  const [chosen, setChosen] = useState<HitchListItem | null>(null)
  const level = getSearchQueryStringValue('level') || undefined
  const question = { ...filters, level }
  const { page, changePage, ...rows } = usePages(question)
  const sortBy = getSortByParam(true, search)
  const list = useHitchList({ namespace, gameId, ...question, sortBy, ...rows })

  return (
    <>
      <HitchFilters filtering={filtering}>
        <span className={styles.divider} />
        <NarrowingMenu<Bottleneck>
          all={t('hitchReporter.filters.allBottlenecks')}
          value={filters.bottleneck ?? ''}
          options={bottlenecks}
          onChoose={(bottleneck) => change({ bottleneck: bottleneck || undefined })}
        />
        <LevelMenu gameId={gameId} level={level} />
      </HitchFilters>
      <ReportTable
        question={{ ...question, sortBy, page }}
        columns={makeColumns(gameId, setChosen)}
        rows={list.data?.data}
        keyOf={({ id }) => id}
        chosenKey={chosen?.id}
        query={list}
        failedText={t('hitchReporter.error.loadFailed')}
        emptyText={t('hitchReporter.emptyState.noHitches')}
      />
      <PageFoot>
        <PaginationNoTotalData
          paging={list.data?.paging}
          currentPage={page}
          isLoading={list.isFetching}
          onChangePage={changePage}
        />
      </PageFoot>
      {chosen && <HitchDrawer gameId={gameId} hitchListItem={chosen} onClose={() => setChosen(null)} />}
    </>
  )
}

const bottlenecks = (['GameThread', 'RenderThread', 'GPU'] as const).map((value) => ({ value, label: value }))

/**
 * Filters by level. Lists the levels of all time, not only those in the selected dates. The selected level is kept in
 * the URL.
 */
function LevelMenu({ gameId, level = '' }: { gameId: string; level: string | undefined }) {
  const { namespace } = useMember()
  const { setQueryParam, removeQueryParams, updateQueryParam } = useQueryParams()
  const { data } = useAggregatedHitches({ namespace, gameId })
  const names = (data?.data ?? []).map(({ level_name }) => level_name).filter(Boolean)

  function choose(name: string) {
    if (name) setQueryParam('level', name)
    else removeQueryParams('level')
    updateQueryParam({ replace: true })
  }
  return (
    <NarrowingMenu
      all={t('hitchReporter.filters.allLevels')}
      value={level}
      options={names.map((value) => ({ value, label: cutLongText(value) }))}
      onChoose={choose}
    />
  )
}

function makeColumns(gameId: string, choose: (hitch: HitchListItem) => void): Column<HitchListItem>[] {
  return [
    {
      id: TableHeadIds.hitchListTable_hitchId,
      title: t('hitchReporter.columns.hitchId'),
      className: `isTertiary ${styles.id}`,
      cell: ({ id }) => <ShortId isChip id={id} />,
    },
    {
      id: TableHeadIds.hitchListTable_timestamp,
      title: 'Timestamp',
      sortKey: 'occurred_at',
      className: styles.time,
      cell: ({ occurred_at }) => formatDate(occurred_at, COMMON_FORMAT_TIMESTAMP_AM_PM) || '-',
    },
    {
      id: TableHeadIds.hitchListTable_duration,
      title: 'Duration',
      sortKey: 'duration_ms',
      className: `isNumber ${styles.duration}`,
      cell: ({ duration_ms }) => <Milliseconds value={duration_ms} />,
    },
    {
      id: TableHeadIds.hitchListTable_minFps,
      title: 'Min FPS',
      sortKey: 'min_fps',
      className: `isNumber ${styles.fps}`,
      cell: ({ min_fps }) => <Fps value={min_fps} />,
    },
    {
      id: TableHeadIds.hitchListTable_bottleneck,
      title: 'Bottleneck',
      sortKey: 'bottleneck',
      className: `isTertiary ${styles.bottleneck}`,
      cell: ({ bottleneck }) =>
        bottleneck ? (
          <BottleneckBadge bottleneck={bottleneck} />
        ) : (
          <span className={styles.quiet}>{t('hitchReporter.unknownBottleneck')}</span>
        ),
    },
    {
      id: TableHeadIds.hitchListTable_sessionId,
      title: t('hitchReporter.columns.sessionId'),
      className: styles.session,
      cell: ({ session_id: sessionId }) => (
        <Link to={generatePath(hitchPath.session, { gameId, sessionId })}>
          <ShortId id={sessionId} />
        </Link>
      ),
    },
    {
      id: TableHeadIds.hitchListTable_level,
      title: t('hitchReporter.columns.level'),
      cell: ({ level_name }) => <LevelName name={level_name} />,
    },
    {
      id: TableHeadIds.hitchListTable_actions,
      title: t('hitchReporter.columns.actions'),
      className: `opensRow ${styles.actions}`,
      cell: (hitch) => (
        <Button buttonVariant="secondary" buttonSize="small" onClick={() => choose(hitch)}>
          {t('hitchReporter.actions.viewClip')}
        </Button>
      ),
    },
  ]
}
