import { useLayoutEffect } from 'react'
import type { KeyboardEvent, RefObject } from 'react'

const CONTROLS =
  'a[href], button:not(:disabled), input:not(:disabled), textarea:not(:disabled), select:not(:disabled), [tabindex]'

/** What had the focus before each box opened. */
const openers = new WeakMap<Element, Element>()

/** Moves the focus into the box when it opens, and back to where it was when it closes. */
export function useFocusInside(box: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = box.current
    const before = document.activeElement
    remember(element, before)
    // A field in the box may have taken the focus already.
    if (element && !element.contains(before)) element.focus({ preventScroll: true })
    return () => returnFocus(before, element)
  }, [box])
}

/** Gives the focus back to what had it before, when a box closes that has taken it. */
export function useFocusReturn(isOpen: boolean, box: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    if (!isOpen) return
    const element = box.current
    const before = document.activeElement
    remember(element, before)
    return () => returnFocus(before, element)
  }, [isOpen, box])
}

function remember(box: Element | null, opener: Element | null) {
  if (box && opener && !box.contains(opener)) openers.set(box, opener)
}

function returnFocus(before: Element | null, closing: Element | null) {
  const now = document.activeElement
  const isLost = now === null || now === document.body || closing?.contains(now)
  const next = before && findRemaining(before)
  if (isLost && next instanceof HTMLElement) next.focus({ preventScroll: true })
}

/** The entry of a menu that has closed since is gone; the menu's toggle stands in for it. */
function findRemaining(element: Element): Element | null {
  if (element.isConnected) return element
  for (let box: Element | null = element; box; box = box.parentElement) {
    const opener = openers.get(box)
    if (opener) return findRemaining(opener)
  }
  return null
}

/** The Tab key goes round inside the box: what lies under a dialog cannot be used. */
export function keepTabInside(event: KeyboardEvent<HTMLElement>): void {
  const box = event.currentTarget
  // React also tells of keys in what the box has opened elsewhere in the page, such as another dialog.
  if (event.key !== 'Tab' || !box.contains(event.target as Element)) return
  const controls = [...box.querySelectorAll<HTMLElement>(CONTROLS)].filter(isReachable)
  const [first, last] = [controls[0], controls.at(-1)]
  const now = document.activeElement
  const next = event.shiftKey ? (now === first || now === box) && last : now === last && first
  if (controls.length > 0 && !next) return
  event.preventDefault()
  if (next) next.focus()
}

const isReachable = (control: HTMLElement): boolean =>
  control.tabIndex >= 0 && (control.checkVisibility?.({ visibilityProperty: true }) ?? true)
