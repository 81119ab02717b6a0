import type { Clock } from '../../../shared/core/clock.ts'

const PAUSE_MS = 500

/** At most two messages a second for each control. Of those that come meanwhile the newest one waits. */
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
    /** Sends what waits, so that nothing comes after the end of the work that it tells of. */
    hurry(controlId: string): void {
      const pause = pauses.get(controlId)
      const send = pause?.waiting
      if (!pause || !send) return
      pause.waiting = null
      send()
    },
  }
}
