import { useLayoutEffect } from 'react'
import type { RefObject } from 'react'

/** The classes of a CSS transition: the initial look, and the animation to the normal look. */
export interface TransitionClasses {
  start: string
  active: string
}

/** Returns a function that stops the transition. The element has both classes until `durationMs` is over. */
export function runTransition(
  element: HTMLElement,
  { start, active }: TransitionClasses,
  durationMs: number,
  onEnd?: () => void,
): () => void {
  element.classList.add(start)
  // Forces a layout. Otherwise the browser would never render the initial look, and nothing would be animated.
  element.getBoundingClientRect()
  element.classList.add(active)
  const clear = () => element.classList.remove(start, active)
  const timer = setTimeout(() => {
    clear()
    onEnd?.()
  }, durationMs)
  return () => {
    clearTimeout(timer)
    clear()
  }
}

/** Animates an element when it first appears. The classes must be constants. */
export function useAppearTransition(
  reference: RefObject<HTMLElement | null>,
  { start, active }: TransitionClasses,
  durationMs: number,
): void {
  useLayoutEffect(
    () => (reference.current ? runTransition(reference.current, { start, active }, durationMs) : undefined),
    [reference, start, active, durationMs],
  )
}
