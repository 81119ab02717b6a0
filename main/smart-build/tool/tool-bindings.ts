import type { LibsDirPath } from '../../frame/tool-paths.ts'
import { NimbrelCLISmartBuildBinding } from './binding.ts'
import { NimbrelCLIBindingHelper } from './uploads.ts'
import type { NimbrelCLIBinding } from './uploads.ts'

export interface ToolBindings {
  /** Uploads plain builds. */
  nimbrelCLIBinding: NimbrelCLIBinding
  nimbrelCLISmartBuildBinding: NimbrelCLISmartBuildBinding
}

/** Does not start any program yet. */
export const makeToolBindings = (libs: LibsDirPath): ToolBindings => ({
  nimbrelCLIBinding: NimbrelCLIBindingHelper.new(libs),
  nimbrelCLISmartBuildBinding: NimbrelCLISmartBuildBinding.new(libs),
})
