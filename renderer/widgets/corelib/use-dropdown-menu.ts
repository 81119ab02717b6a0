import { useRef } from 'react'
import type { KeyboardEvent, RefObject } from 'react'

import { isClickInside, useFocusReturn, useWindowClick } from '../../foundation/overlay/overlay.ts'
import { moveFocusInMenu } from './menu-keys.ts'

interface DropdownMenuOptions {
  isOpen: boolean
  toggle?(): void
  /** Clicks in it leave the menu open, as those in the toggle and in the menu itself do. */
  surroundings?: RefObject<HTMLElement | null>
}

/** Closes a dropdown at a click elsewhere and at Escape, and leads the arrow keys through its menu. */
export function useDropdownMenu({ isOpen, toggle, surroundings }: DropdownMenuOptions) {
  const field = useRef<HTMLDivElement>(null)
  const menu = useRef<HTMLDivElement>(null)

  useFocusReturn(isOpen)
  useWindowClick(isOpen, (event) => {
    const inside = [field.current, menu.current, surroundings?.current ?? null]
    if (!isClickInside(event, ...inside)) toggle?.()
  })

  function handleKey(event: KeyboardEvent) {
    if (event.key === 'Escape') toggle?.()
    else moveFocusInMenu(menu.current, event)
  }

  return { field, menu, handleKey }
}
