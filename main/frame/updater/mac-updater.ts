/** The hub's interface to the platform's own updater on macOS. */
import type { BaseAppEvent } from '../../../shared/core/events.ts'

export interface MacUpdateInfo {
  version: string
  files: readonly { url: string; sha512: string }[]
}

export interface MacUpdater {
  readonly events: BaseAppEvent<{
    available: MacUpdateInfo
    notAvailable: null
    progress: { total: number; transferred: number }
    downloaded: MacUpdateInfo
    error: unknown
  }>
  /** Null when the updater does not work here, for example in a hub that was never packaged. */
  check(): Promise<MacUpdateInfo | null>
  download(signal: AbortSignal): Promise<void>
  quitAndInstall(): void
}

export type LoadMacUpdater = (feedUrl: string) => Promise<MacUpdater>
