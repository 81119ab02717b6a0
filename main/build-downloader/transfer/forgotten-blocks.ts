import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import { LAZY_PROGRESS_VERSION } from '../../../shared/installers/progress.ts'
import type { ProgressLazyReconstr } from '../../../shared/installers/progress.ts'
import { loadDataSource } from '../stores/control-files.ts'
import { removeLeftovers } from './install.ts'
import { layOutFile } from './layout.ts'

/**
 * For a build that has lost its progress record, and with it the names of the blocks that an interrupted install or repair
 * has left beside the files. They are the same again when the blocks of the data source are laid out once more.
 */
export async function removeForgottenBlocks(control: Control, manifest: BuildInfoManifest): Promise<void> {
  const { value: dataSource } = await loadDataSource(control)
  const takenNames = new Set(manifest.files.map((file) => file.path))
  const files: ProgressLazyReconstr['files'] = {}
  for (const file of dataSource?.files ?? []) {
    const laidOut = layOutFile({ file, blocks: file.blocks, isUpToDate: false, takenNames })
    if (!isLeft(laidOut)) files[file.path] = laidOut.right
  }
  const { buildId, displayVersion: appVersion } = manifest
  const progress = { buildId, appVersion, status: 'broken', files, obsoleteFiles: {} } as const
  await removeLeftovers(control, { v: LAZY_PROGRESS_VERSION, ...progress })
}
