import './popup.css'
import clsx from 'clsx'
import { useRef } from 'react'
import type { KeyboardEvent, ReactNode, RefObject } from 'react'

import {
  Floating,
  isClickInside,
  keepTabInside,
  useFocusInside,
  useWindowClick,
} from '../../../foundation/overlay/overlay.ts'

interface PopupProps {
  /** The name for screen readers. */
  name?: string
  anchor: RefObject<HTMLElement | null>
  onClose(): void
  className?: string | undefined
  children: ReactNode
}

/** A box beside an element. It closes on Escape and on clicks elsewhere. */
export function Popup({ name, anchor, onClose, className, children }: PopupProps) {
  const box = useRef<HTMLDivElement>(null)
  useFocusInside(box)
  useWindowClick(true, (event) => {
    if (!isClickInside(event, anchor.current, box.current)) onClose()
  })

  function handleKey(event: KeyboardEvent<HTMLElement>) {
    if (event.key !== 'Escape') return keepTabInside(event)
    event.stopPropagation()
    onClose()
  }

  return (
    <Floating
      ref={box}
      anchor={anchor}
      role="dialog"
      aria-label={name}
      tabIndex={-1}
      className={clsx('popupBox', className)}
      onKeyDown={handleKey}
    >
      {children}
    </Floating>
  )
}
