import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import type { KeyboardEvent } from 'react'

import { isClickInside, useFocusReturn, useWindowClick } from '../../../foundation/overlay/overlay.ts'
import { moveFocusInMenu } from './menu-keys.ts'

interface MenuOptions {
  isOpen: boolean
  /** Opens a closed menu and closes an open one. */
  toggle?(): void
  /** Called on every click in the window while the menu is open. By default, clicks outside close the menu. */
  onWindowClick?(isInside: boolean): void
}

/**
 * Handles the clicks and keys of a menu. Put `whole` and `handleKey` on the element around the button and its menu,
 * and `panel` on the menu itself.
 */
export function useMenu({ isOpen, toggle, onWindowClick }: MenuOptions) {
  const whole = useRef<HTMLDivElement>(null)
  const panel = useRef<HTMLDivElement>(null)
  const isEntered = useRef(false)

  useFocusReturn(isOpen, panel)
  const goOn = (isInside: boolean) => {
    if (onWindowClick) onWindowClick(isInside)
    else if (!isInside) toggle?.()
  }
  useWindowClick(isOpen, (event) => goOn(isClickInside(event, whole.current)))

  // Closes the menu when the Tab key moves the focus out of it, because it would cover the newly focused element. A
  // click on plain text in the menu focuses an element around the menu, and must not close it.
  const followFocus = useEffectEvent(({ relatedTarget }: FocusEvent) => {
    const menu = whole.current
    if (!(relatedTarget instanceof Node) || !menu) return
    if (!menu.contains(relatedTarget) && !relatedTarget.contains(menu)) goOn(false)
  })
  useEffect(() => {
    const menu = whole.current
    if (!isOpen || !menu) return
    const follow = (event: FocusEvent) => followFocus(event)
    menu.addEventListener('focusout', follow)
    return () => menu.removeEventListener('focusout', follow)
  }, [isOpen])

  useLayoutEffect(() => {
    if (isOpen && isEntered.current) focusEntry(panel.current)
    isEntered.current = false
  }, [isOpen])

  function handleKey(event: KeyboardEvent) {
    if (event.defaultPrevented) return
    if (isOpen && event.key === 'Escape') {
      // Closes only the innermost of several open boxes.
      event.stopPropagation()
      toggle?.()
    } else if (isOpen) {
      moveFocusInMenu(panel.current, event)
    } else if (event.key === 'ArrowDown') {
      event.preventDefault()
      isEntered.current = true
      toggle?.()
    }
  }

  return { whole, panel, handleKey }
}

/** Focuses the selected entry, or the first one. */
function focusEntry(panel: HTMLElement | null) {
  const entry =
    panel?.querySelector('[aria-pressed=true], [role=menuitemradio][aria-checked=true]') ??
    panel?.querySelector('a, button, input')
  if (entry instanceof HTMLElement) entry.focus()
}
