import { useState } from 'react'
import type { CSSProperties, ReactNode } from 'react'

interface StageProps {
  height: number
  width?: number
  id?: string
  children(element: HTMLElement): ReactNode
}

/** A small page within a gallery page. Dialogs and other overlays stay inside it. */
export function Stage({ height, width, id, children }: StageProps) {
  const [element, setElement] = useState<HTMLElement | null>(null)
  const style: CSSProperties = {
    position: 'relative',
    contain: 'layout',
    height,
    width: width ?? '100%',
  }
  return (
    <div style={style}>
      <div id={id} ref={setElement} style={{ height: '100%' }} />
      {element && children(element)}
    </div>
  )
}
