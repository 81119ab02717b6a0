import { useLayoutEffect, useRef, useState } from 'react'
import type { FocusEvent, KeyboardEvent, RefObject } from 'react'

const CONTROLS =
  'a[href], button:not(:disabled), input:not(:disabled), textarea:not(:disabled), select:not(:disabled), [tabindex]'

/** An element and all that lies around it. Some of it may be gone when the focus comes back. */
type Path = readonly Element[]

/** Where the focus was before each box opened. */
const openers = new WeakMap<Element, Path>()

function findFocus(): Path {
  const path: Element[] = []
  for (let element = document.activeElement; element; element = element.parentElement) path.push(element)
  return path
}

/** Moves the focus into the box when it opens, and back to where it was when it closes. */
export function useFocusInside(box: RefObject<HTMLElement | null>): void {
  const [opener] = useState(findFocus)
  // Without a network the box is hidden for a while, and comes back.
  const last = useRef<HTMLElement | null>(null)
  useLayoutEffect(() => {
    const element = box.current
    const now = document.activeElement
    // A field in the box, or a dialog that has come with it, may have taken the focus already.
    const isTaken = element !== null && (element.contains(now) || isInDialogOver(element, now))
    // What was pressed may have gone with that press.
    const before = isTaken || now === document.body ? opener : findFocus()
    remember(element, before)
    if (!isTaken) (last.current?.isConnected ? last.current : element)?.focus({ preventScroll: true })
    return () => {
      last.current = element?.querySelector<HTMLElement>(':focus') ?? null
      returnFocus(before, element)
    }
  }, [box, opener])
}

/** Dialogs stand in the page in the order in which they lie over each other. */
const isInDialogOver = (box: Element, focused: Element | null): boolean => {
  const dialog = focused?.closest('[aria-modal]')
  return Boolean(dialog && box.compareDocumentPosition(dialog) & Node.DOCUMENT_POSITION_FOLLOWING)
}

/** Gives the focus back to what had it before, when a box closes that has taken it. */
export function useFocusReturn(isOpen: boolean, box: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    if (!isOpen) return
    const element = box.current
    const before = findFocus()
    remember(element, before)
    return () => returnFocus(before, element)
  }, [isOpen, box])
}

function remember(box: Element | null, before: Path) {
  if (box && !before.includes(box)) openers.set(box, before)
}

function returnFocus(before: Path, closing: Element | null) {
  const now = document.activeElement
  const isLost = now === null || now === document.body || closing?.contains(now)
  const next = findRemaining(before)
  if (isLost && next instanceof HTMLElement) next.focus({ preventScroll: true })
}

/** The entry of a menu that has closed since is gone; the menu's toggle stands in for it. */
function findRemaining(path: Path): Element | null {
  const [element] = path
  if (!element || element.isConnected) return element ?? null
  const box = path.find((around) => openers.has(around))
  if (!box || box.isConnected) return box ?? null
  return findRemaining(openers.get(box)!)
}

/** The Tab key goes round inside the box: what lies under a dialog cannot be used. */
export function keepTabInside(event: KeyboardEvent<HTMLElement>): void {
  const box = event.currentTarget
  // React also tells of keys in what the box has opened elsewhere in the page, such as another dialog.
  if (event.key !== 'Tab' || !box.contains(event.target as Element)) return
  const controls = findControls(box)
  const [first, last] = [controls[0], controls.at(-1)]
  const now = document.activeElement
  const next = event.shiftKey ? (now === first || now === box) && last : now === last && first
  if (controls.length > 0 && !next) return
  event.preventDefault()
  if (next) next.focus()
}

const findControls = (box: Element): HTMLElement[] =>
  [...box.querySelectorAll<HTMLElement>(CONTROLS)].filter(isReachable)

const isReachable = (control: HTMLElement): boolean =>
  control.tabIndex >= 0 &&
  control.closest('[inert]') === null &&
  (control.checkVisibility?.({ visibilityProperty: true }) ?? true)

/** For what ends some work: `<span {...notByItself}>`. Who presses Enter a moment too late must not hit it. */
export const notByItself = { 'data-not-by-itself': true }

/** The places whose focus is being kept. */
const kept = new WeakSet<Element>()

/**
 * For a place whose controls give way to others, as Download does to Pause: `<div onFocus={keepFocusHere}>`. Whoever
 * uses the keyboard goes on with the next control there, and not from the beginning of the page.
 */
export function keepFocusHere({ currentTarget: place, target }: FocusEvent<HTMLElement>): void {
  if (kept.has(place) || !place.contains(target)) return
  kept.add(place)
  let last: Element = target
  const end = new AbortController()
  const observer = new MutationObserver(() => {
    if (document.activeElement !== document.body) return
    // One that is only locked for a while gets it back.
    const next = last.isConnected
      ? last
      : findControls(place).find((control) => !control.closest('[data-not-by-itself]'))
    if (next instanceof HTMLElement && !next.matches(':disabled')) next.focus({ preventScroll: true })
  })
  observer.observe(place, { subtree: true, childList: true, attributeFilter: ['disabled'] })

  function follow({ target: now }: Event) {
    if (!(now instanceof Element)) return
    if (place.contains(now)) last = now
    // From a dialog the member comes back.
    else if (!now.closest('[role=dialog]')) leave()
  }
  function leave() {
    kept.delete(place)
    observer.disconnect()
    end.abort()
  }
  for (const event of ['focusin', 'pointerdown'])
    document.addEventListener(event, follow, { signal: end.signal })
}
