/*
 * Draws a plain table from functions that return its rows, and offers a box to put it in.
 */
import './table.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'

interface TableProps {
  tableHead?(): ReactNode
  tableContent?(): ReactNode
  tableClassName?: string
  tableHeadClassName?: string
  tableBodyClassName?: string
  id?: string
}

/**
 * Both functions are called during this render, not mounted as components, so a hook inside them
 * would belong to this table.
 */
export const Table = (props: TableProps) => (
  <table id={props.id} className={clsx('dataTable', props.tableClassName)}>
    <thead className={props.tableHeadClassName}>{props.tableHead?.()}</thead>
    <tbody className={props.tableBodyClassName}>{props.tableContent?.()}</tbody>
  </table>
)

export const TableContainer = ({ children }: { children?: ReactNode }) => (
  <div className="tableContainer">
    <div className="tableContainerBox">{children}</div>
  </div>
)
