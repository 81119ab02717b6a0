import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import { LAZY_PROGRESS_VERSION } from '../../../shared/installers/progress.ts'
import type { ProgressLazyReconstr } from '../../../shared/installers/progress.ts'
import { loadDataSource } from '../stores/control-files.ts'
import { removeLeftovers } from './install.ts'
import { layOutFile } from './layout.ts'

/**
 * Removes the blocks that an interrupted install or repair has staged beside the files of a build, if its progress
 * record is lost. Their names were in the record, but laying out the blocks of the data source once more gives the
 * same names.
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
