import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import { removeForgottenBlocks } from '../transfer/transfer.ts'
import { makeBrokenProgress } from '../verify/verify.ts'

/**
 * Gives a build that has lost its record a new one, made from its manifest. It counts as broken, since only a verification
 * can tell what is there.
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
