import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { FindFolder } from '../folders/folders.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import { removeForgottenBlocks } from '../transfer/transfer.ts'
import { makeBrokenProgress } from '../verify/verify.ts'
import { hasLostProgress } from './download-states.ts'
import type { DownloadStates } from './download-states.ts'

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

interface LostRecordParts {
  states: Pick<DownloadStates, 'makeDownloadStateTree'>
  progressCache: Pick<ProgressCache, 'hardSync' | 'lastLoadErrorMap'>
  findFolder: FindFolder
}

/** Members who tidy up a folder may delete the hub's record as well. Null if there is no need for a new one. */
export async function replaceLostRecord(
  { states, progressCache, findFolder }: LostRecordParts,
  controlId: string,
  manifest: BuildInfoManifest,
): Promise<ProgressRecord | null> {
  const tree = await states.makeDownloadStateTree(controlId)
  const { control } = tree.own
  if (!control || !hasLostProgress(tree, progressCache)) return null
  if ((await findFolder(control.appDirectory)) !== 'there') return null
  return replaceRecord(progressCache, control, manifest)
}
