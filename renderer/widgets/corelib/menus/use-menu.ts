import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import type { KeyboardEvent } from 'react'

import { isClickInside, useFocusReturn, useWindowClick } from '../../../foundation/overlay/overlay.ts'
import { moveFocusInMenu } from './menu-keys.ts'

interface MenuOptions {
  isOpen: boolean
  /** Opens a closed menu and closes an open one. */
  toggle?(): void
  /** Told of every click in the window while the menu is open. Unless it is given, those outside close the menu. */
  onWindowClick?(isInside: boolean): void
}

/**
 * What every menu does with clicks and keys. `whole` goes to the element around the toggle and its menu, together
 * with `handleKey`; `panel` to the menu itself.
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

  // Whoever goes on with Tab must not leave a menu behind that hides where they are. A press on a text in the menu
  // gives the focus to what lies around the menu, and is no way out of it.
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
      // Only the innermost of several open boxes closes.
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

/** The chosen one, or else the first. */
function focusEntry(panel: HTMLElement | null) {
  const entry =
    panel?.querySelector('[aria-pressed=true], [role=menuitemradio][aria-checked=true]') ??
    panel?.querySelector('a, button, input')
  if (entry instanceof HTMLElement) entry.focus()
}
