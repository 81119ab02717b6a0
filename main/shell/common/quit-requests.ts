import type { QuitAnswer, QuitCause, Shell } from '../shell.ts'

export interface QuitRequests extends Pick<Shell, 'onQuitRequest'> {
  /** Asks the listeners. Without any, as at the very start, the answer is "end". */
  ask(cause: QuitCause): QuitAnswer
}

export function makeQuitRequests(): QuitRequests {
  const deciders = new Set<(cause: QuitCause) => QuitAnswer>()
  return {
    onQuitRequest(listener) {
      deciders.add(listener)
      return () => void deciders.delete(listener)
    },
    ask: (cause) =>
      [...deciders].map((decide) => decide(cause)).every((answer) => answer === 'end') ? 'end' : 'wait',
  }
}
