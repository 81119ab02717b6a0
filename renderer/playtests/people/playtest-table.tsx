import clsx from 'clsx'
import type { ReactNode } from 'react'

import { getDisplayNameInitial } from '../../foundation/page-utilities/page-utilities.tsx'
import { InitialAvatar, ScrollTable } from '../../widgets/screen/screen.ts'
import { usePeopleQuery } from './people-report.tsx'
import styles from './people.module.css'

interface Column<Row> {
  header: ReactNode
  className?: string | undefined
  cell(row: Row): ReactNode
}

interface PlaytestTableProps<Row> {
  columns: readonly Column<Row>[]
  rows: readonly Row[]
  keyOf(row: Row): string
  isLoading: boolean
  /** The rows are being reloaded. */
  isFetching: boolean
  errorMessage: ReactNode
}

/** Longer tables scroll below a fixed header; shorter ones scroll with the page. */
const MANY_ROWS = 100

export function PlaytestTable<Row>({ columns, rows, keyOf, ...states }: PlaytestTableProps<Row>) {
  const { persona, search } = usePeopleQuery()
  return (
    <ScrollTable
      {...states}
      question={`${persona} ${search}`}
      className={clsx(rows.length > MANY_ROWS && styles.isLong)}
      isTableDataExist={rows.length > 0}
      tableHead={() => (
        <tr>
          {columns.map(({ header, className }, index) => (
            <th key={index} className={className}>
              {header}
            </th>
          ))}
        </tr>
      )}
      tableContent={() =>
        rows.map((row) => (
          <tr key={keyOf(row)}>
            {columns.map(({ cell }, index) => (
              <td key={index}>{cell(row)}</td>
            ))}
          </tr>
        ))
      }
    />
  )
}

/** Some feedback comes without a name. */
export const Player = ({ name }: { name: string }) =>
  name ? (
    <span className={styles.player}>
      <InitialAvatar className={styles.avatar} name={getDisplayNameInitial(name)} concatName={false} />
      <span>{name}</span>
    </span>
  ) : (
    '-'
  )
