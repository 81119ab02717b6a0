/** What a removal is asked for, and how it ends. */
import type { ControlReference } from '../../../shared/installers/control-reference.ts'

export interface RemovalOptions {
  /** The whole folder goes, whatever else the member keeps in it. */
  isRemoveAll?: boolean
}

export interface Uninstall extends RemovalOptions {
  controlReference: ControlReference
  /** The studio's order to remove the build. */
  remoteUninstallHistoryData?: unknown
}

/** Only a build that is "gone" has left nothing. All others stay, and can go another time. */
export interface Removed {
  is: 'gone' | 'in use' | 'out of reach' | 'failed'
  /** Of a failure. */
  error?: unknown
}

export interface MoveEnd {
  /**
   * - "done": the reference is at rest, or gone.
   * - "turned back": the new build has come to nothing, and the one before serves again.
   * - "later": the new build is on its way, or the one before is in use or out of reach.
   * - "failed": the one before could not be removed, and stays until another time.
   */
  is: 'done' | 'turned back' | 'later' | 'failed'
  /** The build before; empty when there was none. */
  controlId: string
  /** Of a failure. */
  error?: unknown
}
