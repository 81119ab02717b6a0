import type { KeyboardEvent } from 'react'

const ITEMS = 'a[href], button:not(:disabled), input:not(:disabled), [tabindex]'

const steps: Record<string, (now: number, count: number) => number> = {
  ArrowDown: (now, count) => (now + 1) % count,
  ArrowUp: (now, count) => (Math.max(now, 0) - 1 + count) % count,
  Home: () => 0,
  End: (_, count) => count - 1,
}

/** The arrow keys go round the entries of a menu. Returns whether the key was one of them. */
export function moveFocusInMenu(menu: Element | null | undefined, event: KeyboardEvent): boolean {
  const step = steps[event.key]
  const isTyping = event.target instanceof HTMLInputElement && ['Home', 'End'].includes(event.key)
  const entries = [...(menu?.querySelectorAll<HTMLElement>(ITEMS) ?? [])]
  if (!step || isTyping || entries.length === 0) return false
  event.preventDefault()
  entries[
    step(
      entries.findIndex((entry) => entry === document.activeElement),
      entries.length,
    )
  ]?.focus()
  return true
}
