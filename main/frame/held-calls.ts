import type { Unsubscribe } from '../../shared/core/events.ts'
import { service } from './hub.ts'

/** What reaches the hub from outside before anything can answer it is held until then. */
export interface HeldCalls<T> {
  take(call: T): void
  /** Hears what was held, and everything that comes later. There is one who answers. */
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

/** The command lines of hubs that were started while this one runs. */
export const secondStarts = service<HeldCalls<string[]>>('second starts')

/** Links that macOS hands over, the one that started the hub included. */
export const openedUrls = service<HeldCalls<string>>('opened links')
