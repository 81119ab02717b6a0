import clsx from 'clsx'
import { useLayoutEffect, useRef, useState } from 'react'

import type { OutputRow } from './output-rows.ts'
import styles from './playtest-launcher.module.css'

/** Must match the height in the CSS. */
const ROW_PX = 20
/** Sixteen rows are visible. The others are a reserve above and below for scrolling. */
const ROWS_DRAWN = 32
const ROWS_BEFORE = 8

interface OutputViewProps {
  rows: readonly OutputRow[]
  /** Triggers a new render, since the list itself is always the same object. */
  count: number
}

/** Renders only the visible rows. Follows the newest row until the member scrolls away. */
export function OutputView({ rows, count }: OutputViewProps) {
  const box = useRef<HTMLDivElement>(null)
  const isAtEnd = useRef(true)
  const [top, setTop] = useState(0)

  useLayoutEffect(() => {
    const view = box.current
    if (!view || !isAtEnd.current) return
    view.scrollTop = view.scrollHeight
    // Must happen before the paint, or the new rows would be blank for a frame.
    // oxlint-disable-next-line react/set-state-in-effect
    setTop(view.scrollTop)
  }, [count])

  function follow() {
    const { scrollTop, scrollHeight, clientHeight } = box.current!
    isAtEnd.current = scrollHeight - scrollTop - clientHeight < ROW_PX
    setTop(scrollTop)
  }

  const first = Math.max(0, Math.floor(top / ROW_PX) - ROWS_BEFORE)
  if (count === 0) return <p className={styles.silence}>No output</p>
  return (
    <div ref={box} role="group" aria-label="Output" tabIndex={0} className={styles.output} onScroll={follow}>
      <div style={{ height: count * ROW_PX }}>
        <div style={{ translate: `0 ${first * ROW_PX}px` }}>
          {rows.slice(first, first + ROWS_DRAWN).map(({ text, look }, place) => (
            <div key={first + place} className={clsx(styles.row, look && styles[look])}>
              {text}
            </div>
          ))}
        </div>
      </div>
    </div>
  )
}
