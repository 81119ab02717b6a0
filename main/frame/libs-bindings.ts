/** The programs in the "libs" folder that the installers and the upload manager run. */
import { getDifferPath, makeBuildInfoDifferBinding } from '../build-downloader/transfer/transfer.ts'
import type { BuildInfoDifferBinding } from '../build-downloader/transfer/transfer.ts'
import { NimbrelCLIBindingHelper, NimbrelCLISmartBuildBinding } from '../smart-build/tool/tool.ts'
import type { NimbrelCLIBinding } from '../smart-build/tool/tool.ts'
import { service } from './hub.ts'
import type { Feature } from './hub.ts'
import type { LibsDirPath } from './tool-paths.ts'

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

export const libsBindings = service<LibsBindingsStore>('bindings of the shipped programs')

export const libsBindingsFeature: Feature = {
  name: 'bindings of the shipped programs',
  start: (hub) => void hub.provide(libsBindings, LibsBindingsStore.create(hub.libs)),
}
