import { useEffect } from 'react'

/** Returns the topmost dialog or the page's heading, or null if neither is there yet. */
function findStart(): HTMLElement | null {
  const dialog = [...document.querySelectorAll<HTMLElement>('[role=dialog]')].at(-1)
  if (dialog) return dialog
  const headings = [...document.querySelectorAll('h1')]
  const heading = headings.find((one) => (one.checkVisibility?.() ?? true) && !one.closest('[inert]'))
  if (heading) heading.tabIndex = -1
  return heading ?? null
}

/**
 * A click can remove the focused element, such as a deleted row or a screen that is replaced. Keyboard users would
 * then start again at the window's first button, so the focus moves to the heading or dialog.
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
    // A click beside all controls leaves the last one on purpose.
    document.addEventListener('pointerdown', () => (last = null), { signal: end.signal })
    // Wait for a microtask, because a card whose controls change sets the focus itself.
    const observer = new MutationObserver(() => queueMicrotask(look))
    observer.observe(document.body, { subtree: true, childList: true })
    return () => {
      observer.disconnect()
      end.abort()
    }
  }, [])
}
