import { useLayoutEffect } from 'react'
import type { KeyboardEvent, RefObject } from 'react'

const CONTROLS =
  'a[href], button:not(:disabled), input:not(:disabled), textarea:not(:disabled), select:not(:disabled), [tabindex]'

/** Moves the focus into the box when it opens, and back to where it was when it closes. */
export function useFocusInside(box: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = box.current
    const before = document.activeElement
    // A field in the box may have taken the focus already.
    if (element && !element.contains(before)) element.focus({ preventScroll: true })
    return () => returnFocus(before, element)
  }, [box])
}

/** Gives the focus back to what had it before, when something closes that has taken it. */
export function useFocusReturn(isOpen: boolean): void {
  useLayoutEffect(() => {
    if (!isOpen) return
    const before = document.activeElement
    return () => returnFocus(before)
  }, [isOpen])
}

function returnFocus(before: Element | null, closing?: Element | null) {
  const now = document.activeElement
  const isLost = now === null || now === document.body || closing?.contains(now)
  if (isLost && before instanceof HTMLElement) before.focus({ preventScroll: true })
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
