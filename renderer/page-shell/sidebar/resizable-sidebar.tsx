import clsx from 'clsx'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { ReactNode } from 'react'
import { useLocation } from 'react-router'

import styles from './sidebar.module.css'

const WIDTH_KEY = 'sidebar-width'
const NARROWEST = 260
const WIDEST = 610

/** Lies above the first item while the sidebar is scrolled to the selected one. */
const ROOM_ABOVE_SELECTED = 176

const readWidth = (): number => Number(localStorage.getItem(WIDTH_KEY)) || NARROWEST

interface Drag {
  anchor: number
  width: number
}

/** The anchor stays where it was at a limit, so that the edge meets the pointer again on its way back. */
function moveEdge({ anchor, width }: Drag, pointer: number): Drag {
  const wished = width + pointer - anchor
  if (wished >= WIDEST) return { anchor, width: WIDEST }
  if (wished <= NARROWEST) return { anchor, width: NARROWEST }
  return { anchor: pointer, width: wished }
}

interface ResizableSidebarProps {
  /** Once everything is there, the selected item is brought into view. */
  isDataReady: boolean
  customHeight?: string
  children: ReactNode
}

/** All sidebars of the page share one width. */
export function ResizableSidebar({ isDataReady, customHeight, children }: ResizableSidebarProps) {
  const [width, setWidth] = useState(readWidth)
  const [drag, setDrag] = useState<Drag | null>(null)
  const sidebar = useRef<HTMLElement>(null)
  const save = useEffectEvent(() => localStorage.setItem(WIDTH_KEY, String(width)))
  useEffect(() => () => save(), [])
  useSelectedInView(sidebar, isDataReady)

  function move(pointer: number) {
    if (!drag) return
    const moved = moveEdge(drag, pointer)
    setDrag(moved)
    setWidth(moved.width)
  }
  function end() {
    setDrag(null)
    localStorage.setItem(WIDTH_KEY, String(width))
  }
  return (
    <aside ref={sidebar} className={styles.sidebar} style={{ width, height: customHeight }}>
      {children}
      <div
        role="separator"
        aria-orientation="vertical"
        aria-valuenow={width}
        className={clsx(styles.handle, drag && styles.resizing)}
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

/** For links that ask for it: `navigate(path, { state: { openSidebar: true } })`. */
function useSelectedInView(sidebar: { current: HTMLElement | null }, isDataReady: boolean) {
  const { state } = useLocation() as { state: { openSidebar?: boolean } | null }
  useEffect(() => {
    if (!state?.openSidebar || !isDataReady) return
    const selected = sidebar.current?.querySelector(`.${styles.selected}`)
    const content = sidebar.current?.querySelector(`.${styles.content}`)
    if (selected && content) content.scrollTop = selected.getBoundingClientRect().top - ROOM_ABOVE_SELECTED
  }, [sidebar, state, isDataReady])
}
