import { useEffect, useMemo, useSyncExternalStore } from 'react'

import { subscribeToResize } from '../overlay/window-resizes.ts'
import { useUniqueSymbolGen } from './state-hooks.ts'

export interface ObservedElement<E extends Element> {
  /** A new symbol after every resize and scroll. */
  flag: symbol
  element: E
}

/** Renders again when the element may have moved on the screen or changed its size. */
export function useResizeAndScrollObserverOnElement<E extends Element>(
  element: E | null | undefined,
  dependencies: readonly unknown[] = [],
): ObservedElement<E> | null {
  const { state: flag, generate } = useUniqueSymbolGen()

  useEffect(() => {
    if (!element) return
    const observer = new ResizeObserver(generate)
    observer.observe(element)
    // In the capture phase, because scroll events of inner panels do not bubble up to the document.
    const options = { capture: true, passive: true }
    document.addEventListener('scroll', generate, options)
    return () => {
      observer.disconnect()
      document.removeEventListener('scroll', generate, options)
    }
  }, [element, generate])

  // oxlint-disable-next-line react/exhaustive-deps, react/use-memo
  return useMemo(() => (element ? { flag, element } : null), [element, flag, ...dependencies])
}

/** The window's inner size in CSS pixels. Null without a window. */
export function useWindowSize(): { width: number | null; height: number | null } {
  const none = () => null
  const width = useSyncExternalStore<number | null>(subscribeToResize, () => window.innerWidth, none)
  const height = useSyncExternalStore<number | null>(subscribeToResize, () => window.innerHeight, none)
  return { width, height }
}
