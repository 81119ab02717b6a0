import clsx from 'clsx'
import { useLayoutEffect, useRef, useState } from 'react'

import type { OutputRow } from './output-rows.ts'
import styles from './playtest-launcher.module.css'

/** As in the sheet. */
const ROW_PX = 20
/** A view shows sixteen, and some lie ready on both sides. */
const ROWS_DRAWN = 32
const ROWS_BEFORE = 8

interface OutputViewProps {
  rows: readonly OutputRow[]
  /** Tells that there are more, since the list itself stays the same. */
  count: number
}

/** Only the rows in sight are in the page. The newest stays in sight until the member scrolls away from it. */
export function OutputView({ rows, count }: OutputViewProps) {
  const box = useRef<HTMLDivElement>(null)
  const isAtEnd = useRef(true)
  const [top, setTop] = useState(0)

  useLayoutEffect(() => {
    const view = box.current
    if (!view || !isAtEnd.current) return
    view.scrollTop = view.scrollHeight
    // Before the next picture, which would otherwise show the new rows empty.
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
