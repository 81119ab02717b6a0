import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import { removeForgottenBlocks } from '../transfer/transfer.ts'
import { makeBrokenProgress } from '../verify/verify.ts'

/**
 * Makes a new record from the manifest, for a build that has lost its own. The build counts as broken, because only a
 * verification can find out which files are right.
 */
export async function replaceRecord(
  progressCache: Pick<ProgressCache, 'hardSync'>,
  control: Control,
  manifest: BuildInfoManifest,
): Promise<ProgressRecord> {
  await removeForgottenBlocks(control, manifest)
  const progress = makeBrokenProgress(manifest, new Set())
  await progressCache.hardSync(control, progress)
  return progress
}
