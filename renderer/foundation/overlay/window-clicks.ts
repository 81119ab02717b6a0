import { useEffect, useEffectEvent } from 'react'

type OnClick = (event: MouseEvent) => void

const callbacks = new Set<OnClick>()
let concerned: readonly OnClick[] = []
let listeners: AbortController | null = null

/**
 * The click that opens a menu must not close it again. So a click is reported only to callbacks that were registered
 * before it began.
 */
function listen(): AbortController {
  const controller = new AbortController()
  const { signal } = controller
  window.addEventListener('click', () => (concerned = [...callbacks]), { capture: true, signal })
  window.addEventListener(
    'click',
    (event) => {
      for (const callback of concerned) if (callbacks.has(callback)) callback(event)
    },
    { signal },
  )
  return controller
}

/** All callbacks share one listener on the window. Returns a function that unsubscribes. */
function subscribeToClicks(callback: OnClick): () => void {
  callbacks.add(callback)
  listeners ??= listen()
  return () => {
    callbacks.delete(callback)
    if (callbacks.size > 0) return
    listeners?.abort()
    listeners = null
  }
}

/** Reports every click in the window while `isActive`, after the clicked element's own handlers. */
export function useWindowClick(isActive: boolean, onClick: OnClick): void {
  const callback = useEffectEvent(onClick)
  useEffect(() => (isActive ? subscribeToClicks((event) => callback(event)) : undefined), [isActive])
}

/** Whether the click was inside one of the elements, even when its handler has removed the clicked element since. */
export function isClickInside(event: MouseEvent, ...elements: (Element | null)[]): boolean {
  const path = event.composedPath()
  return elements.some((element) => element !== null && path.includes(element))
}
