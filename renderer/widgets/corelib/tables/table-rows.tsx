import { useVirtualizer } from '@tanstack/react-virtual'
import { Children, startTransition, useEffect, useLayoutEffect, useState } from 'react'
import type { ReactNode, RefObject } from 'react'

import { addEmptyTd } from '../../../foundation/page-utilities/page-utilities.tsx'

/** So many rows are drawn at once without being felt. */
const FEW_ROWS = 100

/** Rows above and below those in sight, so that scrolling shows no gap. */
const ROWS_AROUND = 12

interface TableRowsProps {
  body: RefObject<HTMLTableSectionElement | null>
  /** What scrolls. */
  box: RefObject<HTMLElement | null>
  rowHeight: number
  children: ReactNode
}

/** The rows of a table's body. Of a long list only those in sight are in the page. */
export function TableRows({ children, ...props }: TableRowsProps) {
  const isLong = Array.isArray(children) && Children.count(children) > FEW_ROWS
  if (isLong) return <RowsInSight {...props} rows={Children.toArray(children)} />
  return <AlignedRows body={props.body}>{children}</AlignedRows>
}

/** What is in sight must not wait for what is not. */
function useIsPainted(): boolean {
  const [isPainted, setIsPainted] = useState(false)
  useEffect(() => {
    const frame = requestAnimationFrame(() => startTransition(() => setIsPainted(true)))
    return () => cancelAnimationFrame(frame)
  }, [])
  return isPainted
}

function RowsInSight({
  rows,
  body,
  box,
  rowHeight,
}: Omit<TableRowsProps, 'children'> & { rows: ReactNode[] }) {
  // The boxes around these rows are known only after the first drawing.
  const [, setIsDrawn] = useState(false)
  useLayoutEffect(() => setIsDrawn(true), [])
  const overscan = useIsPainted() ? ROWS_AROUND : 0
  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => box.current,
    estimateSize: () => rowHeight,
    overscan,
    useFlushSync: false,
  })
  const items = virtualizer.getVirtualItems()
  const [first, last] = [items[0], items.at(-1)]

  // A row may be higher than the usual one.
  useLayoutEffect(() => {
    const drawn = [...(body.current?.rows ?? [])].filter((row) => !row.classList.contains('tableSpacer'))
    if (drawn.length !== items.length) return
    items.forEach((item, place) => {
      const { offsetHeight } = drawn[place]!
      if (offsetHeight > 0) virtualizer.resizeItem(item.index, offsetHeight)
    })
  })

  return (
    <AlignedRows body={body}>
      <Spacer height={first?.start ?? 0} />
      {items.map(({ index }) => rows[index])}
      <Spacer height={virtualizer.getTotalSize() - (last?.end ?? 0)} />
    </AlignedRows>
  )
}

const Spacer = ({ height }: { height: number }) =>
  height > 0 && (
    <tr className="tableSpacer" aria-hidden>
      <td style={{ height }} />
    </tr>
  )

/** A table with a resized column has one more cell in each row, also in rows that come later. */
function AlignedRows({ body, children }: Pick<TableRowsProps, 'body' | 'children'>) {
  useLayoutEffect(() => {
    const table = body.current?.closest('table')
    if (table?.classList.contains('resized')) addEmptyTd(table.rows)
  })
  return children
}
