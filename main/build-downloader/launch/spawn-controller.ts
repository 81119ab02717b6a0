import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { SubprocessLog } from '../../../shared/frame/game-process.ts'

interface SpawnEvents {
  start: { playing: boolean }
  finished: unknown
  error: unknown
  log: SubprocessLog
}

/** The events of one game session, and the way to end it. */
export class SpawnController extends BaseAppEvent<SpawnEvents> {
  readonly controlId: string
  readonly abortController = new AbortController()

  constructor(controlId: string) {
    super()
    this.controlId = controlId
  }

  abort(): void {
    this.abortController.abort()
  }

  emitStart(payload: SpawnEvents['start']): void {
    this.emit('start', payload)
  }

  emitFinished(payload: unknown): void {
    this.emit('finished', payload)
  }

  emitError(error: unknown): void {
    this.emit('error', error)
  }
}
