import { useEffect, useEffectEvent } from 'react'

type OnClick = (event: MouseEvent) => void

const callbacks = new Set<OnClick>()
let concerned: readonly OnClick[] = []
let listeners: AbortController | null = null

/** What a click opens must not be closed by the same click, so only who listened at its start hears of it. */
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

/** One listener on the window serves all. Returns the stop. */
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

/** Every click in the window while `isActive`, after the handlers of what was clicked. */
export function useWindowClick(isActive: boolean, onClick: OnClick): void {
  const callback = useEffectEvent(onClick)
  useEffect(() => (isActive ? subscribeToClicks((event) => callback(event)) : undefined), [isActive])
}

/** Whether a click went through one of the elements, also when it has taken them out of the page since. */
export function isClickInside(event: MouseEvent, ...elements: (Element | null)[]): boolean {
  const path = event.composedPath()
  return elements.some((element) => element !== null && path.includes(element))
}
