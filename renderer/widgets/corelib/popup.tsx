import './popup.css'
import clsx from 'clsx'
import { useRef } from 'react'
import type { CSSProperties, KeyboardEvent, ReactNode, RefObject } from 'react'
import { createPortal } from 'react-dom'

import {
  isClickInside,
  keepTabInside,
  useFocusInside,
  useWindowClick,
} from '../../foundation/overlay/overlay.ts'

interface PopupProps {
  /** Carries the style of `anchorStyle` with the same name. */
  anchor: RefObject<HTMLElement | null>
  name: string
  onClose(): void
  className?: string | undefined
  children: ReactNode
}

/** A box beside a field. It closes at a click elsewhere and at Escape. */
export function Popup({ anchor, name, onClose, className, children }: PopupProps) {
  const box = useRef<HTMLDivElement>(null)
  useFocusInside(box)
  useWindowClick(true, (event) => {
    if (!isClickInside(event, anchor.current, box.current)) onClose()
  })
  return createPortal(
    <div
      ref={box}
      role="dialog"
      tabIndex={-1}
      className={clsx('popupBox app-region-no-drag', className)}
      style={{ positionAnchor: dashed(name) }}
      onKeyDown={(event) => {
        if (event.key === 'Escape') onClose()
        else keepTabInside(event)
      }}
    >
      {children}
    </div>,
    document.body,
  )
}

/** For the field. What gets the focus in the popup must not be pressed by the same key. */
export const openByKey = (open: () => void) => (event: KeyboardEvent) => {
  if (event.key !== 'Enter' && event.key !== 'ArrowDown') return
  event.preventDefault()
  open()
}

export const anchorStyle = (name: string): CSSProperties => ({ anchorName: dashed(name) })

const dashed = (name: string): string => `--${name.replace(/\W/g, '')}`
