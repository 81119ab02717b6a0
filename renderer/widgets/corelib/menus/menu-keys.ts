import type { KeyboardEvent } from 'react'

const ENTRIES = 'a[href], button:not(:disabled), input:not(:disabled), [tabindex]'

/** From the place of the focus, -1 when it is not in the menu, to the next one. */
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

/** A sign that is typed, and no command such as Ctrl+C. The blank presses what has the focus. */
export const isSign = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean =>
  key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey

/** The place of the next text that begins with the sign, round and round; -1 without one. */
export function findNextWith(sign: string, texts: readonly string[], place: number): number {
  const begins = (text: string) => text.trim().toLowerCase().startsWith(sign.toLowerCase())
  const after = texts.findIndex((text, index) => index > place && begins(text))
  return after >= 0 ? after : texts.findIndex(begins)
}

/** A box to tick has its words beside it. */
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

/** The arrow keys go round the entries of a menu, a letter to the next entry that begins with it. */
export function moveFocusInMenu(menu: Element | null, event: KeyboardEvent): void {
  if (menu)
    moveFocus(menu, event, downAndUp[event.key] ?? (isSign(event) ? toNextWith(event.key) : undefined))
}

/** The same for tabs, which stand side by side. */
export const moveFocusInRow = (event: KeyboardEvent): void =>
  moveFocus(event.currentTarget, event, rightAndLeft[event.key])
