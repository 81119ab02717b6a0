import './table.css'
import clsx from 'clsx'
import type { CSSProperties, MouseEventHandler, ReactNode } from 'react'

import {
  DATA_ORIGIN_WIDTH_ATTR,
  useTableResizableColumn,
} from '../../../foundation/page-utilities/page-utilities.tsx'
import { useColumnLook } from './table-control.ts'
import type { TableControlConfig } from './table-control.ts'

interface CellProps {
  children?: ReactNode
  tableControlConfig?: TableControlConfig
  className?: string
  style?: CSSProperties
}

interface TableHeaderProps extends CellProps {
  onMouseOver?: MouseEventHandler
  onMouseOut?: MouseEventHandler
  /** For the box around the title. */
  classNameTableContainer?: string
  /** The column's width is stored under this id. Without it, the column cannot be resized. */
  resizableId?: string
}

/** `width` and `maxWidth` in `style` apply until the member resizes the column. */
export function TableHeader(props: TableHeaderProps) {
  const { children, tableControlConfig, style, className, resizableId, onMouseOver, onMouseOut } = props
  const column = useTableResizableColumn({ id: resizableId })
  const { isResizing, width } = column.state
  const isResized = width > 0
  return (
    <th
      ref={column.columnContainerRef}
      // A column without a title contains the buttons of each row.
      aria-label={children ? undefined : 'Actions'}
      {...{ [DATA_ORIGIN_WIDTH_ATTR]: style?.width }}
      className={clsx(className, useColumnLook(tableControlConfig), isResized && 'resized-th')}
      style={isResized ? { ...style, width, maxWidth: width } : style}
      onMouseOver={onMouseOver}
      onMouseOut={onMouseOut}
    >
      <div className={clsx('tableTitle', props.classNameTableContainer)}>
        <div ref={column.columnRef} className="tableTitleText">
          {children}
        </div>
      </div>
      {resizableId !== undefined && (
        <div
          className={clsx('tableResizer', isResizing && 'isResizing')}
          onMouseDown={column.handleMouseDown}
          onDoubleClick={() => column.resetWidth(resizableId)}
        />
      )}
    </th>
  )
}

export const TableCell = ({ children, tableControlConfig, className, style }: CellProps) => (
  <td className={clsx(className, useColumnLook(tableControlConfig))} style={style}>
    {children}
  </td>
)
