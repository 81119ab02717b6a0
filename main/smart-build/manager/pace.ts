import type { Clock } from '../../../shared/core/clock.ts'

const PAUSE_MS = 500

/** Sends at most two messages a second for each control. Of those that come in between, only the newest is sent. */
export function makePace(clock: Clock) {
  const pauses = new Map<string, { waiting: (() => void) | null }>()

  function tell(controlId: string, send: () => void): void {
    const running = pauses.get(controlId)
    if (running) {
      running.waiting = send
      return
    }
    const pause: { waiting: (() => void) | null } = { waiting: null }
    pauses.set(controlId, pause)
    clock.after(PAUSE_MS, () => {
      pauses.delete(controlId)
      if (pause.waiting) tell(controlId, pause.waiting)
    })
    send()
  }

  return {
    tell,
    /** Sends a waiting message at once, so that no progress arrives after the work has ended. */
    hurry(controlId: string): void {
      const pause = pauses.get(controlId)
      const send = pause?.waiting
      if (!pause || !send) return
      pause.waiting = null
      send()
    },
  }
}
