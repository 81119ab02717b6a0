import { BaseAppEvent } from '../../../shared/core/events.ts'

export type InstallLogEntry = readonly [tag: string, detail?: string]

export class InstallLogger extends BaseAppEvent<{ log: InstallLogEntry }> {
  log(entry: InstallLogEntry): void {
    this.emit('log', entry)
  }
}
