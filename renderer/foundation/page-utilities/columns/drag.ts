import type { Unsubscribe } from '../../../../shared/core/events.ts'

export interface ColumnDrag {
  width: number
  pointerX: number
}

/**
 * At the minimum width, `pointerX` keeps its last valid value, so the column grows again only when the pointer has
 * come back to that point.
 */
export function followPointer(drag: ColumnDrag, pointerX: number, minimum: number): ColumnDrag {
  const width = drag.width + pointerX - drag.pointerX
  return width > Math.max(minimum, 0) ? { width, pointerX } : { ...drag, width: minimum }
}

interface DragOptions {
  from: ColumnDrag
  minimum: number
  onMove(width: number): void
  onEnd(width: number): void
}

/** Follows the pointer across the whole page until the button is released. The returned function cancels the drag. */
export function startDrag({ from, minimum, onMove, onEnd }: DragOptions): Unsubscribe {
  let drag = from
  const listening = new AbortController()
  const options = { signal: listening.signal, capture: true }
  const bodyClasses = ['select-none', 'cursor-col-resize']

  function stop(): void {
    listening.abort()
    document.body.classList.remove(...bodyClasses)
  }
  function move({ clientX }: MouseEvent): void {
    drag = followPointer(drag, clientX, minimum)
    onMove(drag.width)
  }
  function release(): void {
    stop()
    onEnd(drag.width)
  }
  document.body.classList.add(...bodyClasses)
  document.addEventListener('mousemove', move, options)
  document.addEventListener('mouseup', release, options)
  return stop
}
