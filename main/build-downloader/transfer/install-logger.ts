import { BaseAppEvent } from '../../../shared/core/events.ts'

/** A tag, and what there is to say about it. */
export type InstallLogEntry = readonly [tag: string, detail?: string]

export class InstallLogger extends BaseAppEvent<{ log: InstallLogEntry }> {
  log(entry: InstallLogEntry): void {
    this.emit('log', entry)
  }
}
