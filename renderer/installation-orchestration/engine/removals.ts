/** Options and results of a removal. */
import type { ControlReference } from '../../../shared/installers/control-reference.ts'

export interface RemovalOptions {
  /** Deletes the whole folder, including the member's own files in it. */
  isRemoveAll?: boolean
}

export interface Uninstall extends RemovalOptions {
  controlReference: ControlReference
  /** The studio's order, if the studio has asked for this removal. */
  remoteUninstallHistoryData?: unknown
}

/** Only "gone" means that nothing is left. In all other cases the build stays and can be removed later. */
export interface Removed {
  is: 'gone' | 'in use' | 'out of reach' | 'failed'
  /** Only after a failure. */
  error?: unknown
}

export interface MoveEnd {
  /**
   * - "done": the reference has nothing left to do, or was removed.
   * - "turned back": the new build has failed, and the previous one is used again.
   * - "later": the new build is still coming, or the previous one is in use or on a missing drive.
   * - "failed": the previous build could not be removed. It stays until the next try.
   */
  is: 'done' | 'turned back' | 'later' | 'failed'
  /** The control id of the previous build. Empty if there was none. */
  controlId: string
  /** Only after a failure. */
  error?: unknown
}
