import type { KeyboardEvent } from 'react'

const ENTRIES = 'a[href], button:not(:disabled), input:not(:disabled), [tabindex]'

/** From the place of the focus, -1 when it is not in the menu, to the next one. */
type Step = (place: number, count: number) => number

const forwards: Step = (place, count) => (place + 1) % count
const backwards: Step = (place, count) => (Math.max(place, 0) - 1 + count) % count
const toFirst: Step = () => 0
const toLast: Step = (_, count) => count - 1

const downAndUp = { ArrowDown: forwards, ArrowUp: backwards, Home: toFirst, End: toLast }
const rightAndLeft = { ArrowRight: forwards, ArrowLeft: backwards, Home: toFirst, End: toLast }

function moveFocus(entriesIn: Element, event: KeyboardEvent, steps: Partial<Record<string, Step>>): void {
  const step = steps[event.key]
  const isTyping = event.target instanceof HTMLInputElement && ['Home', 'End'].includes(event.key)
  const entries = [...entriesIn.querySelectorAll<HTMLElement>(ENTRIES)]
  if (!step || isTyping || entries.length === 0) return
  event.preventDefault()
  const place = entries.findIndex((entry) => entry === document.activeElement)
  entries[step(place, entries.length)]?.focus()
}

/** The arrow keys go round the entries of a menu. */
export function moveFocusInMenu(menu: Element | null, event: KeyboardEvent): void {
  if (menu) moveFocus(menu, event, downAndUp)
}

/** The same for tabs, which stand side by side. */
export const moveFocusInRow = (event: KeyboardEvent): void =>
  moveFocus(event.currentTarget, event, rightAndLeft)
