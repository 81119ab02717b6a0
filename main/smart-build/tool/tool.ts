/** The bindings to the programs in the "libs" folder that the installers and the upload manager run. */
import { getDifferPath, makeBuildInfoDifferBinding } from '../../build-downloader/transfer/transfer.ts'
import type { BuildInfoDifferBinding } from '../../build-downloader/transfer/transfer.ts'
import type { LibsDirPath } from '../../frame/tool-paths.ts'
import { NimbrelCLISmartBuildBinding } from './binding.ts'
import { NimbrelCLIBindingHelper } from './uploads.ts'
import type { NimbrelCLIBinding } from './uploads.ts'

export { IOPriority } from './binding.ts'
export type { BuildAccess, VerifyFailure } from './binding.ts'
export type { ExitCode, ToolJob } from './job.ts'
export { collectOutput, hideSecrets } from './output.ts'
export type { CollectedOutput } from './output.ts'
export type { CommonUploadControl } from './uploads.ts'

export interface LibsBindingsStore {
  /** Uploads plain builds. */
  nimbrelCLIBinding: NimbrelCLIBinding
  nimbrelCLISmartBuildBinding: NimbrelCLISmartBuildBinding
  /** A binding of its own for each install. */
  cloneDiffer(): BuildInfoDifferBinding
}

/** Nothing runs yet. */
export const LibsBindingsStore = {
  create: (libs: LibsDirPath): LibsBindingsStore => ({
    nimbrelCLIBinding: NimbrelCLIBindingHelper.new(libs),
    nimbrelCLISmartBuildBinding: NimbrelCLISmartBuildBinding.new(libs),
    cloneDiffer: () => makeBuildInfoDifferBinding(getDifferPath(libs)),
  }),
}
