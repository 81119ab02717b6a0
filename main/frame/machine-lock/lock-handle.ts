import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Result } from '../../../shared/core/result.ts'

/** Emits "breached" when the hub can no longer rely on the lock. */
export class LockHandleEvents extends BaseAppEvent<{ breached: null }> {
  emitBreach(): void {
    this.emit('breached', null)
  }
}

export interface LockHandle {
  readonly events: LockHandleEvents
  initiateLock(): Promise<Result<null, null>>
  unlock(): Promise<Result<null, null>>
}
