import { useLayoutEffect, useRef } from 'react'
import type { WheelEvent } from 'react'

/** Space beside the current item in pixels, so that a part of its neighbour is visible. */
const GLIMPSE = 24

/**
 * For a row that scrolls sideways in a narrow panel. The mouse wheel scrolls it. The element that matches the selector
 * is scrolled into view when it becomes the current one, and when the panel gets narrower.
 */
export function useSidewaysRow<Row extends HTMLElement>(current: string) {
  const row = useRef<Row>(null)
  const shown = useRef<Element | null>(null)
  useLayoutEffect(() => {
    const item = row.current?.querySelector(current) ?? null
    if (item && item !== shown.current) bringIntoSight(row.current!, item)
    shown.current = item
  })
  useLayoutEffect(() => {
    const element = row.current!
    const observer = new ResizeObserver(() => shown.current && bringIntoSight(element, shown.current))
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  const onWheel = ({ currentTarget, deltaY }: WheelEvent<Row>) => currentTarget.scrollBy(deltaY, 0)
  return { ref: row, onWheel }
}

/** `scrollIntoView` would also scroll the page around the row. */
function bringIntoSight(row: Element, item: Element) {
  const [around, inner] = [row.getBoundingClientRect(), item.getBoundingClientRect()]
  if (inner.left < around.left) row.scrollLeft += inner.left - around.left - GLIMPSE
  else if (inner.right > around.right) row.scrollLeft += inner.right - around.right + GLIMPSE
}
