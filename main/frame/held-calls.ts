import type { Unsubscribe } from '../../shared/core/events.ts'
import { service } from './hub.ts'

/** Holds calls from outside until something in the hub can answer them. */
export interface HeldCalls<T> {
  take(call: T): void
  /** Gets the held calls and all later ones. A new listener replaces the previous one. */
  answer(listener: (call: T) => void): Unsubscribe
}

export function makeHeldCalls<T>(): HeldCalls<T> {
  const held: T[] = []
  let answerer: ((call: T) => void) | null = null
  return {
    take(call) {
      if (answerer) answerer(call)
      else held.push(call)
    },
    answer(listener) {
      answerer = listener
      for (const call of held.splice(0)) listener(call)
      return () => {
        if (answerer === listener) answerer = null
      }
    },
  }
}

/** The command lines of hubs that are started while this one runs. */
export const secondStarts = service<HeldCalls<string[]>>('second starts')

/** Links that macOS passes to the hub, including the one that started it. */
export const openedUrls = service<HeldCalls<string>>('opened links')
