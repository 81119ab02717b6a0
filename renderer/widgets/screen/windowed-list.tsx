import { useVirtualizer } from '@tanstack/react-virtual'
import { useCallback, useImperativeHandle, useLayoutEffect, useState } from 'react'
import type { Key, ReactNode, Ref, RefObject } from 'react'

/** So many are drawn at once without being felt. */
const FEW_ROWS = 100

export interface WindowedListHandle {
  /** Moves no further than it takes to see the row, and a neighbour of it. */
  scrollToRow(row: number): void
}

interface WindowedListProps<Row> {
  /** What scrolls. Other items may stand in it before and after these. */
  box: RefObject<HTMLElement | null>
  rows: readonly Row[]
  /** A row keeps its height under its key, also when others have gone from the list. */
  keyOf(row: Row, index: number): Key
  /** For rows that have not been seen yet. */
  usualHeight: number
  children(row: Row, index: number): ReactNode
  ref?: Ref<WindowedListHandle>
}

/**
 * The items of a list that may be very long. Only those in sight are in the page, each as high as it wants to be:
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
  // The box is known only after the first drawing.
  const [, setIsDrawn] = useState(false)
  useLayoutEffect(() => setIsDrawn(true), [])
  const virtualizer = useVirtualizer({
    count: rows.length,
    getScrollElement: () => box.current,
    // With another function all rows are laid out again, and only other rows ask for that.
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
