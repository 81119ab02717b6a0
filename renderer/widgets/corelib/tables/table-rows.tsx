import { useVirtualizer } from '@tanstack/react-virtual'
import { Children, startTransition, useEffect, useLayoutEffect, useState } from 'react'
import type { ReactNode, RefObject } from 'react'

import { addEmptyTd } from '../../../foundation/page-utilities/page-utilities.tsx'

/** Up to this many rows render without a noticeable delay. */
const FEW_ROWS = 100

/** Extra rows above and below the visible ones, so that scrolling shows no gaps. */
const ROWS_AROUND = 12

interface TableRowsProps {
  body: RefObject<HTMLTableSectionElement | null>
  /** The scrolling element. */
  box: RefObject<HTMLElement | null>
  rowHeight: number
  children: ReactNode
}

/** The rows of a table body. Of a long list, only the visible rows are in the DOM. */
export function TableRows({ children, ...props }: TableRowsProps) {
  const isLong = Array.isArray(children) && Children.count(children) > FEW_ROWS
  if (isLong) return <RowsInSight {...props} rows={Children.toArray(children)} />
  return <AlignedRows body={props.body}>{children}</AlignedRows>
}

/** False for the first frame, so that the visible rows do not wait for the extra ones. */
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
  // The refs to the elements around these rows are set only after the first render.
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

  // Some rows are higher than the estimate.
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

/** A table with a resized column has an extra cell in each row. Rows that are added later need it, too. */
function AlignedRows({ body, children }: Pick<TableRowsProps, 'body' | 'children'>) {
  useLayoutEffect(() => {
    const table = body.current?.closest('table')
    if (table?.classList.contains('resized')) addEmptyTd(table.rows)
  })
  return children
}
