/*
 * Builds a TanStack table model from the data and column definitions and draws it as a plain HTML
 * table inside a box. The header is drawn in every state, while the body appears only when the
 * table is neither loading nor marked as having no data. Body rows pass through `TableRows`, which
 * gets refs to the box and the tbody together with one fixed row height.
 */
import './table.css'
import { FlexRender, tableFeatures, useTable } from '@tanstack/react-table'
import type { ColumnDef, RowData } from '@tanstack/react-table'
import clsx from 'clsx'
import { useRef } from 'react'
import type { ReactNode } from 'react'

import { NoData } from './scroll-table.tsx'
import { TableRows } from './table-rows.tsx'

/**
 * Created once outside the component, so that each render hands `useTable` the same object. Its
 * type also fixes what a `TableColumn` may contain.
 */
const features = tableFeatures({})

export type TableColumn<Row extends RowData> = ColumnDef<typeof features, Row>

interface TanstackTableProps<Row extends RowData> {
  data: readonly Row[]
  columns: readonly TableColumn<Row>[]
  /** Shows only the header. */
  isLoading?: boolean
  /**
   * This flag decides, not the length of `data`: an empty array with the default `true` gives an
   * empty body and no "No data" message.
   */
  isTableDataExist?: boolean
  /** Only hides the "No data" message: the owner shows the error itself. */
  errorMessage?: ReactNode
  className?: string
}

const ROW_HEIGHT = 40

/** A table from TanStack column definitions, at most 340 pixels high. */
export function TanstackTable<Row extends RowData>(props: TanstackTableProps<Row>) {
  const { data, columns, isLoading = false, isTableDataExist = true, errorMessage, className } = props
  const table = useTable({ features, data, columns })
  const box = useRef<HTMLDivElement>(null)
  // Is null while the tbody is not rendered, as during loading.
  const body = useRef<HTMLTableSectionElement>(null)
  return (
    <div ref={box} className={clsx('tanstackTable', className)}>
      <table className="dataTable">
        <thead>
          {table.getHeaderGroups().map(({ id, headers }) => (
            <tr key={id}>
              {headers.map((header) => (
                <th key={header.id} colSpan={header.colSpan}>
                  {!header.isPlaceholder && <FlexRender header={header} />}
                </th>
              ))}
            </tr>
          ))}
        </thead>
        {!isLoading && isTableDataExist && (
          <tbody ref={body}>
            <TableRows body={body} box={box} rowHeight={ROW_HEIGHT}>
              {table.getRowModel().rows.map((row) => (
                <tr key={row.id}>
                  {row.getAllCells().map((cell) => (
                    <td key={cell.id}>
                      <FlexRender cell={cell} />
                    </td>
                  ))}
                </tr>
              ))}
            </TableRows>
          </tbody>
        )}
      </table>
      {!isLoading && !isTableDataExist && !errorMessage && <NoData />}
    </div>
  )
}
