/*
 * Draws a table header cell whose width follows the pointer while its grip is dragged. Pressing
 * the grip stores the start of the drag, moves on the document compute the width from that start,
 * and releasing the button clears it.
 */
import clsx from 'clsx'
import { useEffect, useEffectEvent, useState } from 'react'
import type { CSSProperties, ReactNode } from 'react'

import styles from './resizable-header-column.module.css'

/** Column widths in percent of the table's width. */
export const HeaderWidthPercentage = {
  width3: 3,
  width5: 5,
  width10: 10,
  width15: 15,
  width20: 20,
  width25: 25,
  width30: 30,
  width35: 35,
  width40: 40,
  width50: 50,
  widthFull: 100,
} as const

/**
 * Pointer travel for one percent of width, whatever the real width of the table: 40 pixels change
 * it by 5.
 */
const PIXELS_PER_PERCENT = 8

interface ResizableHeaderColumnProps {
  /** In percent, like `minWidth` and `maxWidth`. */
  width?: number
  minWidth?: number
  maxWidth?: number
  className?: string
  style?: CSSProperties
  children?: ReactNode
}

interface Drag {
  pointerX: number
  width: number
}

/** The width is lost when the table unmounts. */
export function ResizableHeaderColumn(props: ResizableHeaderColumnProps) {
  const { width: initialWidth = HeaderWidthPercentage.width20, minWidth = 10, maxWidth = 60 } = props
  const [width, setWidth] = useState<number>(initialWidth)
  const [drag, setDrag] = useState<Drag | null>(null)

  // Sees the current drag and limits although the effect that calls it does not run again when
  // they change.
  const follow = useEffectEvent((pointerX: number) => {
    if (!drag) return
    // Counts from the start of the drag, so steps do not add up errors. From width 20, a pointer
    // going from 300 to 340 gives 20 + 40 / 8 = 25.
    const next = drag.width + (pointerX - drag.pointerX) / PIXELS_PER_PERCENT
    if (next >= minWidth && next <= maxWidth) setWidth(next)
  })
  const isDragged = drag !== null
  // Listens on the document because the pointer leaves the narrow grip during a drag. Aborting
  // removes both listeners at once, on release and on unmount.
  useEffect(() => {
    if (!isDragged) return
    const listening = new AbortController()
    const { signal } = listening
    document.addEventListener('mousemove', ({ clientX }) => follow(clientX), { signal })
    document.addEventListener('mouseup', () => setDrag(null), { signal })
    return () => listening.abort()
  }, [isDragged])

  return (
    <th
      className={clsx(styles.colResize, props.className)}
      style={{ ...props.style, position: 'relative', width: `${width}%` }}
    >
      {props.children}
      <span
        className={styles.resizeDivider}
        onMouseDown={(event) => {
          // Keeps the browser from selecting text during the drag.
          event.preventDefault()
          setDrag({ pointerX: event.clientX, width })
        }}
      >
        |
      </span>
    </th>
  )
}
