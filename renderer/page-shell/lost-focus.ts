import { useEffect } from 'react'

/** Where the page, or what lies over it, begins. Gives null while that is still to come. */
function findStart(): HTMLElement | null {
  const dialog = [...document.querySelectorAll<HTMLElement>('[role=dialog]')].at(-1)
  if (dialog) return dialog
  const headings = [...document.querySelectorAll('h1')]
  const heading = headings.find((one) => (one.checkVisibility?.() ?? true) && !one.closest('[inert]'))
  if (heading) heading.tabIndex = -1
  return heading ?? null
}

/**
 * What has the focus may go with the press: a row that is removed, a screen that gives way to the next. Whoever uses
 * the keyboard then goes on where they are, and not from the window's first button.
 */
export function useLostFocus(): void {
  useEffect(() => {
    const end = new AbortController()
    let last: EventTarget | null = null
    const look = () => {
      const isLost = document.activeElement === document.body && last instanceof Element && !last.isConnected
      if (isLost) findStart()?.focus({ preventScroll: true })
    }
    document.addEventListener('focusin', ({ target }) => (last = target), { signal: end.signal })
    // Who presses beside all controls has left the last one.
    document.addEventListener('pointerdown', () => (last = null), { signal: end.signal })
    // A card whose controls change keeps the focus in its own place, and comes first.
    const observer = new MutationObserver(() => queueMicrotask(look))
    observer.observe(document.body, { subtree: true, childList: true })
    return () => {
      observer.disconnect()
      end.abort()
    }
  }, [])
}
