import { generatePath, Link } from 'react-router'

import type { AggregatedHitch } from '../../../shared/api/hitches/records.ts'
import { formatNumber } from '../../../shared/text/numbers.ts'
import { useMember } from '../../foundation/state/state.ts'
import { hitchPath } from '../../foundation/vocabulary/hub-routes.ts'
import { TableHeadIds } from '../../foundation/vocabulary/table-head-ids.ts'
import { useAggregatedHitches } from '../../page-shell/data/replies/hitches.ts'
import { t } from '../../texts/texts.ts'
import { Fps, LevelName } from '../marks.tsx'
import { ReportTable } from '../report-table.tsx'
import type { Column } from '../report-table.tsx'
import { HitchFilters, useHitchFilters } from './hitch-filters.tsx'
import styles from './lists.module.css'

/** The number of hitches in each level. A click on a level lists its hitches from the same dates. */
export function HitchAggregatedPage({ gameId }: { gameId: string }) {
  const { namespace } = useMember()
  const filtering = useHitchFilters()
  const { filters, dates } = filtering
  const levels = useAggregatedHitches({ namespace, gameId, ...filters })
  const rows = levels.data?.data ?? []
  const most = Math.max(0, ...rows.map(({ count }) => count))
  return (
    <>
      <HitchFilters filtering={filtering} />
      <ReportTable
        question={filters}
        columns={makeColumns(gameId, dates, most)}
        rows={rows}
        keyOf={({ level_name }) => level_name || '__unknown__'}
        query={levels}
        failedText={t('hitchReporter.error.loadFailed')}
        emptyText={
          filters.search
            ? t('hitchReporter.emptyState.noMatchingData')
            : t('hitchReporter.emptyState.noAggregateData')
        }
      />
    </>
  )
}

const makeColumns = (gameId: string, dates: string, most: number): Column<AggregatedHitch>[] => [
  {
    id: TableHeadIds.hitchAggregatedTable_level,
    title: t('hitchReporter.columns.level'),
    cell: ({ level_name: level }) =>
      level ? (
        <Link
          to={{
            pathname: generatePath(hitchPath.list, { gameId }),
            search: new URLSearchParams({ level, dates }).toString(),
          }}
        >
          <LevelName name={level} />
        </Link>
      ) : (
        <LevelName name={level} />
      ),
  },
  {
    id: TableHeadIds.hitchAggregatedTable_avgMinFps,
    title: t('hitchReporter.columns.avgMinFps'),
    className: `isNumber ${styles.figure}`,
    cell: ({ avg_min_fps }) => <Fps value={avg_min_fps} digits={1} />,
  },
  {
    id: TableHeadIds.hitchAggregatedTable_occurrences,
    title: t('hitchReporter.columns.occurrences'),
    className: styles.occurrences,
    cell: ({ count }) => (
      <span className={styles.count}>
        <span className={styles.track}>
          <span className={styles.share} style={{ width: most > 0 ? `${(count / most) * 100}%` : 0 }} />
        </span>
        {formatNumber(count)}
      </span>
    ),
  },
  {
    id: TableHeadIds.hitchAggregatedTable_affectedUsers,
    title: t('hitchReporter.columns.affectedUsers'),
    className: `isNumber isTertiary ${styles.figure}`,
    cell: ({ affected_user_count: users }) => (users === undefined ? '—' : formatNumber(users)),
  },
]
