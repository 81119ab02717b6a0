import type { KeyboardEvent } from 'react'

const ENTRIES = 'a[href], button:not(:disabled), input:not(:disabled), [tabindex]'

/**
 * Returns the index of the entry to focus next. `place` is the focused one, or -1 when the focus is outside the menu.
 */
type Step = (place: number, entries: readonly Element[]) => number

const forwards: Step = (place, { length }) => (place + 1) % length
const backwards: Step = (place, { length }) => (Math.max(place, 0) - 1 + length) % length
const toFirst: Step = () => 0
const toLast: Step = (_, { length }) => length - 1

const downAndUp: Partial<Record<string, Step>> = {
  ArrowDown: forwards,
  ArrowUp: backwards,
  Home: toFirst,
  End: toLast,
}
const rightAndLeft: Partial<Record<string, Step>> = {
  ArrowRight: forwards,
  ArrowLeft: backwards,
  Home: toFirst,
  End: toLast,
}

/**
 * True for a typed character, but not for a shortcut such as Ctrl+C, nor for the space bar, which presses the focused
 * entry.
 */
export const isTypedCharacter = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey

/** The index of the next text that begins with the character, starting over at the end. -1 when there is none. */
export function findNextWith(sign: string, texts: readonly string[], place: number): number {
  const begins = (text: string) => text.trim().toLowerCase().startsWith(sign.toLowerCase())
  const after = texts.findIndex((text, index) => index > place && begins(text))
  return after >= 0 ? after : texts.findIndex(begins)
}

/** The text of a checkbox is beside it, in its parent. */
const wordsOf = (entry: Element): string => entry.textContent || (entry.parentElement?.textContent ?? '')

const toNextWith =
  (sign: string): Step =>
  (place, entries) =>
    findNextWith(sign, entries.map(wordsOf), place)

function moveFocus(box: Element, event: KeyboardEvent, step: Step | undefined): void {
  const isInText = event.target instanceof HTMLInputElement && !event.key.startsWith('Arrow')
  if (!step || isInText || event.defaultPrevented) return
  const entries = [...box.querySelectorAll<HTMLElement>(ENTRIES)]
  const place = entries.findIndex((entry) => entry === document.activeElement)
  const entry = entries[step(place, entries)]
  if (!entry) return
  event.preventDefault()
  entry.focus()
}

/**
 * The arrow keys move through the entries of a menu and start over at its end. A letter focuses the next entry that
 * begins with it.
 */
export function moveFocusInMenu(menu: Element | null, event: KeyboardEvent): void {
  if (menu)
    moveFocus(
      menu,
      event,
      downAndUp[event.key] ?? (isTypedCharacter(event) ? toNextWith(event.key) : undefined),
    )
}

/** The same for tabs, with the left and right arrow keys. */
export const moveFocusInRow = (event: KeyboardEvent): void =>
  moveFocus(event.currentTarget, event, rightAndLeft[event.key])
