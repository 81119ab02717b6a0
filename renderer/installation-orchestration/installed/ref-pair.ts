import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import type { BuildBinding } from './mirrors.ts'

/** A reference with the records of the builds that it names. */
export interface ControlRefPair {
  reference: ControlReference
  binding: BuildBinding
  /** Nobody wants the build any more: it is being removed, or goes as soon as nobody uses it. */
  isGoing: boolean
  /** An update replaces the build. It goes by itself, as soon as the new one can be played. */
  isReplaced: boolean
  /** What the reference used before the running update. */
  oldBinding: BuildBinding | null
  smartBuildBinding: SmartBuildControlBinding | null
  oldSmartBuildBinding: SmartBuildControlBinding | null
}
