/*
 * Connects one header cell to the layout of its table, to the stored widths and to the pointer
 * drag. A press starts the drag, each move sets the width state, and a change of that state asks
 * the table to arrange its other columns. Only the release of the button stores the width.
 */
import './resizing.css'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'

import { useDidUpdate } from '../../hooks/hooks.ts'
import { forgetColumnWidth, loadColumnWidth, saveColumnWidth } from './column-widths.ts'
import { startDrag } from './drag.ts'
import { layoutOfTable, measureMinimum } from './table-layout.ts'

const findLayout = (cell: HTMLElement | null) => {
  const table = cell?.closest('table')
  return table ? layoutOfTable(table) : null
}

/**
 * Makes a column resizable, and remembers its width under the column's id. `columnContainerRef` belongs on the header
 * cell and `columnRef` on its content. A width of 0 means the table's own width. Does nothing without an id.
 */
export function useTableResizableColumn({ id }: { id?: string | undefined }) {
  const columnContainerRef = useRef<HTMLTableCellElement>(null)
  const columnRef = useRef<HTMLDivElement>(null)
  const [isResizing, setIsResizing] = useState(false)
  const [width, setWidth] = useState(() => (id ? loadColumnWidth(id) : 0))
  const breakOffDrag = useRef(() => {})

  // The returned function is the effect's cleanup: it takes the cell out of the table's layout on
  // unmount or when the id changes.
  useLayoutEffect(() => {
    const cell = columnContainerRef.current
    if (id && cell) return findLayout(cell)?.add(cell, () => columnRef.current)
  }, [id])
  // Runs after the render, because `arrange` finds resized columns by the class that the header
  // derives from this width.
  useDidUpdate(() => {
    if (id) findLayout(columnContainerRef.current)?.arrange()
  }, [width])
  // Reads the ref at unmount, so it stops the latest drag and removes its document listeners and
  // body classes.
  useEffect(() => () => breakOffDrag.current(), [])

  function handleMouseDown({ clientX }: { clientX: number }): void {
    const cell = columnContainerRef.current
    if (!id || !cell) return
    // Starts from the measured width, since the state is 0 for a column that was never resized.
    const from = { pointerX: clientX, width: cell.getBoundingClientRect().width }
    setIsResizing(true)
    setWidth(from.width)
    // A drag that is broken off never reaches `onEnd`, so its width is not stored.
    breakOffDrag.current()
    breakOffDrag.current = startDrag({
      from,
      minimum: measureMinimum(cell, columnRef.current),
      onMove: setWidth,
      onEnd(dragged) {
        setIsResizing(false)
        saveColumnWidth(id, dragged)
      },
    })
  }

  function resetWidth(columnId: string): void {
    if (!id) return
    forgetColumnWidth(columnId)
    setWidth(0)
  }

  return { state: { isResizing, width }, columnContainerRef, columnRef, handleMouseDown, resetWidth }
}
