import clsx from 'clsx'
import type { ReactNode } from 'react'

import { getSortByParamKey } from '../../shared/text/query.ts'
import { useQueryParams } from '../page-shell/hooks/query-params.ts'
import {
  FailedState,
  ScrollTable,
  SortHead,
  TableCell,
  TableControlHookContext,
  TableHeader,
  useTableControl,
} from '../widgets/screen/screen.ts'

export interface Column<Row> {
  /** The key under which the member's column width is saved. */
  id: string
  title: string
  /** The backend's name for the field, if rows can be sorted by it. */
  sortKey?: string
  className?: string | undefined
  cell(row: Row): ReactNode
}

interface ReportTableProps<Row> {
  /** What the rows answer: the filters, the order and the page. */
  question: object
  columns: readonly Column<Row>[]
  rows: readonly Row[] | undefined
  keyOf(row: Row): string
  /** The row whose details are open. */
  chosenKey?: string | undefined
  query: { error: object | null; isFetching: boolean; refetch(): unknown }
  failedText: string
  emptyText: string
}

/** A table for lists of hitches and sessions. The sort order is kept in the URL, so the Back button restores it. */
export function ReportTable<Row>(props: ReportTableProps<Row>) {
  const { columns, rows = [], keyOf, chosenKey, query, failedText, emptyText } = props
  const { error, isFetching, refetch } = query
  const control = useTableControl()
  const { setQueryParam, updateQueryParam, search } = useQueryParams()
  const sortedBy = getSortByParamKey(search)
  const hasRows = rows.length > 0 && !error

  return (
    <TableControlHookContext value={control}>
      <ScrollTable
        question={JSON.stringify(props.question)}
        isLoading={isFetching && !hasRows}
        isFetching={isFetching}
        isTableDataExist={hasRows}
        errorMessage={error && <FailedState title={failedText} onRefresh={() => void refetch()} />}
        noDataText={emptyText}
        tableHead={() => (
          <tr>
            {columns.map(({ id, title, sortKey, className }) =>
              sortKey ? (
                <SortHead
                  key={id}
                  resizableId={id}
                  className={className}
                  sortKey={sortKey}
                  onSort={(query) => {
                    setQueryParam('sortBy', query.get('sortBy')!)
                    updateQueryParam()
                  }}
                >
                  {title}
                </SortHead>
              ) : (
                <TableHeader key={id} resizableId={id} className={className}>
                  {title}
                </TableHeader>
              ),
            )}
          </tr>
        )}
        tableContent={() =>
          rows.map((row) => (
            <tr key={keyOf(row)} className={clsx(keyOf(row) === chosenKey && 'selected')}>
              {columns.map(({ id, sortKey, className, cell }) => (
                <TableCell
                  key={id}
                  className={className}
                  tableControlConfig={
                    sortKey === undefined
                      ? undefined
                      : { columnStylingTag: sortKey, isSortActive: sortKey === sortedBy }
                  }
                >
                  {cell(row)}
                </TableCell>
              ))}
            </tr>
          ))
        }
      />
    </TableControlHookContext>
  )
}
