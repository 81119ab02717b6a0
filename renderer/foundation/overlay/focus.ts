import { useLayoutEffect, useRef, useState } from 'react'
import type { FocusEvent, KeyboardEvent, RefObject } from 'react'

const CONTROLS =
  'a[href], button:not(:disabled), input:not(:disabled), textarea:not(:disabled), select:not(:disabled), [tabindex]'

/** An element and all its ancestors. Some of them may have been removed when the focus returns. */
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
  // The element that was focused when the box was hidden. During a network outage, the page is hidden and shown again
  // later.
  const last = useRef<HTMLElement | null>(null)
  useLayoutEffect(() => {
    const element = box.current
    const now = document.activeElement
    // A field in the box, or a dialog that opened together with it, may already have the focus.
    const isTaken = element !== null && (element.contains(now) || isInDialogOver(element, now))
    // The focus is on the body when the clicked element was removed by that click.
    const before = isTaken || now === document.body ? opener : findFocus()
    remember(element, before)
    if (!isTaken) (last.current?.isConnected ? last.current : element)?.focus({ preventScroll: true })
    return () => {
      last.current = element?.querySelector<HTMLElement>(':focus') ?? null
      returnFocus(before, element)
    }
  }, [box, opener])
}

/** The order of the dialogs in the DOM is the order in which they cover each other. */
const isInDialogOver = (box: Element, focused: Element | null): boolean => {
  const dialog = focused?.closest('[aria-modal]')
  return Boolean(dialog && box.compareDocumentPosition(dialog) & Node.DOCUMENT_POSITION_FOLLOWING)
}

/** Returns the focus to where it was, when a box that had taken it closes. */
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

/** A menu entry is removed when its menu closes. The menu's button then gets the focus instead. */
function findRemaining(path: Path): Element | null {
  const [element] = path
  if (!element || element.isConnected) return element ?? null
  const box = path.find((around) => openers.has(around))
  if (!box || box.isConnected) return box ?? null
  return findRemaining(openers.get(box)!)
}

/** Keeps the Tab key inside the box, because what is below a dialog cannot be used. */
export function keepTabInside(event: KeyboardEvent<HTMLElement>): void {
  const box = event.currentTarget
  // React also reports keys from portals that the box has opened elsewhere in the page, such as another dialog.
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

/**
 * Marks a control that must not get the focus automatically, because it ends something: `<span {...notByItself}>`.
 * Members who press Enter a moment too late would trigger it.
 */
export const notByItself = { 'data-not-by-itself': true }

/** Elements that `keepFocusHere` is currently watching. */
const kept = new WeakSet<Element>()

/**
 * For a place whose controls replace each other, as Pause replaces Download: `<div onFocus={keepFocusHere}>`. Keyboard
 * users continue on the next control there, instead of at the start of the page.
 */
export function keepFocusHere({ currentTarget: place, target }: FocusEvent<HTMLElement>): void {
  if (kept.has(place) || !place.contains(target)) return
  kept.add(place)
  let last: Element = target
  const end = new AbortController()
  const observer = new MutationObserver(() => {
    if (document.activeElement !== document.body) return
    // A control that was only disabled for a while gets the focus back.
    const next = last.isConnected
      ? last
      : findControls(place).find((control) => !control.closest('[data-not-by-itself]'))
    if (next instanceof HTMLElement && !next.matches(':disabled')) next.focus({ preventScroll: true })
  })
  observer.observe(place, { subtree: true, childList: true, attributeFilter: ['disabled'] })

  function follow({ target: now }: Event) {
    if (!(now instanceof Element)) return
    if (place.contains(now)) last = now
    // A dialog returns the focus when it closes, so keep watching until then.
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
