import { number } from '../../../shared/core/codec.ts'
import clsx from 'clsx'
import { useEffect, useState } from 'react'
import type { ReactNode } from 'react'

import styles from './sidebar.module.css'
import { keptHere } from '../../foundation/hooks/hooks.ts'

const NARROWEST = 260
const WIDEST = 610

const keptWidth = keptHere('sidebar-width', number, NARROWEST)

interface Drag {
  anchor: number
  width: number
}

/**
 * At a limit the anchor stays in place, so that the edge follows the pointer again only once the pointer is back at
 * it.
 */
function moveEdge({ anchor, width }: Drag, pointer: number): Drag {
  const wished = width + pointer - anchor
  if (wished >= WIDEST) return { anchor, width: WIDEST }
  if (wished <= NARROWEST) return { anchor, width: NARROWEST }
  return { anchor: pointer, width: wished }
}

interface ResizableSidebarProps {
  customHeight?: string
  children: ReactNode
}

/** All sidebars of the page share one width. */
export function ResizableSidebar({ customHeight, children }: ResizableSidebarProps) {
  const [width, setWidth] = useState(() => keptWidth.get() || NARROWEST)
  const [drag, setDrag] = useState<Drag | null>(null)
  const isDragged = drag !== null
  useEffect(() => {
    if (!isDragged) keptWidth.set(width)
  }, [isDragged, width])

  function move(pointer: number) {
    if (!drag) return
    const moved = moveEdge(drag, pointer)
    setDrag(moved)
    setWidth(moved.width)
  }
  const end = () => setDrag(null)
  return (
    <aside className={styles.sidebar} style={{ width, height: customHeight }}>
      {children}
      <div
        role="separator"
        aria-orientation="vertical"
        aria-valuenow={width}
        className={clsx(styles.handle, isDragged && styles.resizing)}
        onPointerDown={(event) => {
          event.currentTarget.setPointerCapture(event.pointerId)
          setDrag({ anchor: event.clientX, width })
        }}
        onPointerMove={({ clientX }) => move(clientX)}
        onPointerUp={end}
        onPointerCancel={end}
        onDoubleClick={() => setWidth(width === NARROWEST ? WIDEST : NARROWEST)}
      />
    </aside>
  )
}
