import { useVirtualizer } from '@tanstack/react-virtual'
import { useCallback, useImperativeHandle, useLayoutEffect, useState } from 'react'
import type { Key, ReactNode, Ref, RefObject } from 'react'

/** Up to this many rows render without a noticeable delay. */
const FEW_ROWS = 100

export interface WindowedListHandle {
  /** Scrolls only as far as needed to show the row and one of its neighbours. */
  scrollToRow(row: number): void
}

interface WindowedListProps<Row> {
  /** The scrolling element. It may contain other items before and after these rows. */
  box: RefObject<HTMLElement | null>
  rows: readonly Row[]
  /** Measured heights are kept by key, even when other rows are removed from the list. */
  keyOf(row: Row, index: number): Key
  /** The estimated height of rows that have not been rendered yet. */
  usualHeight: number
  children(row: Row, index: number): ReactNode
  ref?: Ref<WindowedListHandle>
}

/**
 * The items of a list that may be very long. Only the visible ones are in the DOM, and each can have its own height:
 *
 *   <ul ref={box} className={styles.log}>
 *     <WindowedList ref={list} box={box} rows={lines} keyOf={({ number }) => number} usualHeight={26}>
 *       {(line) => <LogLine line={line} />}
 *     </WindowedList>
 *   </ul>
 */
export const WindowedList = <Row,>(props: WindowedListProps<Row>) =>
  props.rows.length > FEW_ROWS ? <RowsInSight {...props} /> : <AllRows {...props} />

function AllRows<Row>({ box, rows, keyOf, usualHeight, children, ref }: WindowedListProps<Row>) {
  useImperativeHandle(ref, () => ({
    scrollToRow: (row) =>
      box.current?.querySelector(`:scope > [data-index="${row}"]`)?.scrollIntoView({ block: 'nearest' }),
  }))
  return rows.map((row, index) => (
    <li key={keyOf(row, index)} data-index={index} style={{ scrollMarginBlock: usualHeight }}>
      {children(row, index)}
    </li>
  ))
}

function RowsInSight<Row>({ box, rows, keyOf, usualHeight, children, ref }: WindowedListProps<Row>) {
  // The ref to the scrolling element is set only after the first render.
  const [, setIsDrawn] = useState(false)
  useLayoutEffect(() => setIsDrawn(true), [])
  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => box.current,
    // A new function makes the virtualizer measure all rows again, which only a change of the rows requires.
    // oxlint-disable-next-line react/exhaustive-deps
    getItemKey: useCallback((index: number) => keyOf(rows[index]!, index), [rows]),
    estimateSize: () => usualHeight,
    overscan: 8,
    scrollPaddingStart: usualHeight,
    scrollPaddingEnd: usualHeight,
    useFlushSync: false,
  })
  useImperativeHandle(ref, () => ({ scrollToRow: (row) => virtualizer.scrollToIndex(row) }), [virtualizer])
  const items = virtualizer.getVirtualItems()
  return (
    <>
      <Spacer height={items[0]?.start ?? 0} />
      {items.map(({ key, index }) => (
        <li
          key={key}
          ref={virtualizer.measureElement}
          data-index={index}
          aria-posinset={index + 1}
          aria-setsize={rows.length}
        >
          {children(rows[index]!, index)}
        </li>
      ))}
      <Spacer height={virtualizer.getTotalSize() - (items.at(-1)?.end ?? 0)} />
    </>
  )
}

const Spacer = ({ height }: { height: number }) => height > 0 && <li aria-hidden style={{ height }} />
