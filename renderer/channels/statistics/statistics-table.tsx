import clsx from 'clsx'
import { useState } from 'react'
import type { ReactNode } from 'react'

import type { ChannelMetric } from '../../../shared/api/tenant-manager/records.ts'
import { SortIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { InitialAvatar, ScrollTable } from '../../widgets/screen/screen.ts'
import { compareDurations, shortenDuration } from './play-time.ts'
import styles from './statistics.module.css'

type Member = ChannelMetric['user_play_time'][number]
type Column = 'display_name' | 'email_address' | 'total_play_time'
interface Order {
  column: Column
  isDescending: boolean
}

const columns: Record<Column, { title: string; compare(one: string, other: string): number }> = {
  display_name: {
    title: t('statisticsTable.header.members'),
    compare: (one, other) => one.localeCompare(other),
  },
  email_address: {
    title: t('statisticsTable.header.email'),
    compare: (one, other) => one.localeCompare(other),
  },
  total_play_time: {
    title: t('statisticsTable.header.totalPlayedTime'),
    compare: compareDurations,
  },
}

/** Members with equal values keep their order, in both directions. */
function sort(members: readonly Member[], order: Order | null): readonly Member[] {
  if (!order) return members
  const { column, isDescending } = order
  const direction = isDescending ? -1 : 1
  return members.toSorted((a, b) => direction * columns[column].compare(a[column], b[column]))
}

/** First ascending, then descending, then unsorted as from the backend. */
function nextOrder(order: Order | null, column: Column): Order | null {
  if (order?.column !== column) return { column, isDescending: false }
  return order.isDescending ? null : { column, isDescending: true }
}

interface StatisticsTableProps {
  data: readonly Member[]
  isLoading: boolean
  isTableDataExist?: boolean
  errorMessage?: ReactNode
}

/** Shows how long each member has played. */
export function StatisticsTable({ data, ...state }: StatisticsTableProps) {
  const [order, setOrder] = useState<Order | null>({ column: 'total_play_time', isDescending: true })
  const look = (column: Column) => clsx(order?.column === column && 'sort')
  return (
    <ScrollTable
      {...state}
      className={styles.table}
      tableHead={() => (
        <tr>
          {(Object.keys(columns) as Column[]).map((column) => (
            <th key={column} className={look(column)}>
              <SortButton
                title={columns[column].title}
                order={order?.column === column ? order : null}
                onClick={() => setOrder(nextOrder(order, column))}
              />
            </th>
          ))}
        </tr>
      )}
      tableContent={() =>
        sort(data, order).map((member) => (
          <tr key={member.user_id}>
            <td className={look('display_name')}>
              <span className={styles.member}>
                <InitialAvatar concatName={false} size="sm" name={initialsOf(member.display_name)} />
                <span className={styles.name}>{member.display_name}</span>
              </span>
            </td>
            <td className={look('email_address')}>{member.email_address}</td>
            <td className={look('total_play_time')}>{shortenDuration(member.total_play_time)}</td>
          </tr>
        ))
      }
    />
  )
}

const initialsOf = (name: string): string =>
  name
    .split(' ')
    .slice(0, 2)
    .map((word) => word.charAt(0))
    .join('')

interface SortButtonProps {
  title: string
  order: Order | null
  onClick(): void
}

function SortButton({ title, order, onClick }: SortButtonProps) {
  const whatNext = !order
    ? t('statisticsTable.clickToSortAscending')
    : order.isDescending
      ? t('statisticsTable.clickToCancelSort')
      : t('statisticsTable.clickToSortDescending')
  return (
    <button
      type="button"
      title={whatNext}
      className={clsx('sortTableHeader', order && 'isSorted')}
      onClick={onClick}
    >
      {title}
      <SortIcon direction={order && !order.isDescending ? 'up' : 'down'} />
    </button>
  )
}
