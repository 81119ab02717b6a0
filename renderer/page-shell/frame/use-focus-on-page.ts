import { useEffect, useRef } from 'react'
import type { RefObject } from 'react'
import { useLocation } from 'react-router'

/**
 * Moves the focus into the page that a member opens. With the keyboard, they would otherwise have to pass some fifty
 * controls of the sidebar first. Returns the ref for the page's frame.
 */
export function useFocusOnPage(): RefObject<HTMLDivElement | null> {
  const frame = useRef<HTMLDivElement>(null)
  const focus = useRef<ReturnType<typeof followFocus>>(null)
  const { pathname } = useLocation()
  useEffect(() => {
    focus.current = followFocus(frame.current!)
    return () => focus.current?.stop()
  }, [])
  useEffect(() => focus.current?.enterPage(), [pathname])
  return frame
}

/** The focus stays where a member is typing or answering a dialog. */
const STAYING = 'input, textarea, [role=textbox], [role=dialog] *, [role=dialog]'

function followFocus(frame: HTMLElement) {
  const end = new AbortController()
  let isHeadingAwaited = false

  function focusStart() {
    const heading = frame.querySelector('h1')
    if (heading) heading.tabIndex = -1
    const start = heading ?? frame
    start.focus({ preventScroll: true })
    // The heading may come later, with the page's data. Until then the frame has the focus.
    isHeadingAwaited = !heading
  }
  document.addEventListener('focusin', () => (isHeadingAwaited = false), { signal: end.signal })
  const observer = new MutationObserver(() => {
    if (isHeadingAwaited && frame.querySelector('h1')) focusStart()
  })
  observer.observe(frame, { subtree: true, childList: true })

  return {
    enterPage() {
      const now = document.activeElement
      if (!frame.contains(now) && !now?.matches(STAYING)) focusStart()
    },
    stop() {
      observer.disconnect()
      end.abort()
    },
  }
}
