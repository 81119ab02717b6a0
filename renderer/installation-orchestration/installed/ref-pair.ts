import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import type { BuildBinding } from './mirrors.ts'

/** A reference, joined with the records of its builds. */
export interface ControlRefPair {
  reference: ControlReference
  binding: BuildBinding
  /** The build is no longer wanted. It is being removed, or will be when it is no longer in use. */
  isGoing: boolean
  /** An update is replacing this build. It is removed when the new one can be played. */
  isReplaced: boolean
  /** The previous build, during an update. */
  oldBinding: BuildBinding | null
  smartBuildBinding: SmartBuildControlBinding | null
  oldSmartBuildBinding: SmartBuildControlBinding | null
}
