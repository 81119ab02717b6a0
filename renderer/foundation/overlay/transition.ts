import { useLayoutEffect } from 'react'
import type { RefObject } from 'react'

/** The class an element starts with, and the one that moves it from there to its usual look. */
export interface TransitionClasses {
  start: string
  active: string
}

/** Returns its stop. The element keeps both classes until the time is over. */
export function runTransition(
  element: HTMLElement,
  { start, active }: TransitionClasses,
  durationMs: number,
  onEnd?: () => void,
): () => void {
  element.classList.add(start)
  // The browser must have seen the start, or there is nothing to move from.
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

/** Lets an element enter when it is first shown. The classes must be constants. */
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
