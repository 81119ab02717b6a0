/** Removes the files of a build, but neither the member's own files nor anything outside its folder. */
import { rm } from 'node:fs/promises'
import path from 'node:path'

import { BuildInfoManifestCodec } from '../../../shared/api/build-info/records.ts'
import type { Control } from '../../../shared/installers/control.ts'
import { isLazyProgress } from '../../../shared/installers/progress.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import { deleteDirUpToBasePath, tryLstat } from '../transfer/bounded-files.ts'
import { resolveInside, resolveUnlinked } from '../../files/inside.ts'

export interface RemovalParams {
  /** Checked before every file. */
  isActive(): boolean
  onProgressFileRemoved?(): unknown
  /**
   * Called for files that cannot be removed, for example because another program has them open. The removal continues.
   */
  emitRemoveError?(file: string): unknown
  /** Set this before an install. It renames whatever the member has put in the place of a file. */
  keepsLinks?: boolean
}

const RETRIES = 3

function makeRemover(appDirectory: string, { emitRemoveError, keepsLinks }: RemovalParams) {
  let maxRetries = RETRIES
  return async (relativePath: string): Promise<void> => {
    const file = await resolveUnlinked(appDirectory, relativePath)
    if (!file) return
    try {
      if (keepsLinks && (await tryLstat(file))?.isSymbolicLink()) return
      await rm(file, { force: true, maxRetries })
    } catch {
      // A folder at this path does not belong to the build.
      const isNothing = await tryLstat(file).then(
        (found) => !found || found.isDirectory(),
        () => false,
      )
      if (isNothing) return
      // After one locked file thousands may follow: stop retrying.
      maxRetries = 0
      emitRemoveError?.(relativePath)
    }
  }
}

/** Inner folders first, so that their parents are empty when their turn comes. */
async function removeEmptyFolders(appDirectory: string, relativePaths: readonly string[]): Promise<void> {
  const folders = new Set<string>()
  for (const relativePath of relativePaths) {
    const file = resolveInside(appDirectory, relativePath)
    if (file) folders.add(path.dirname(file))
  }
  const sortKey = (folder: string) => folder.split(path.sep).join(',')
  const innerFirst = [...folders].sort((a, b) => (sortKey(a) < sortKey(b) ? 1 : -1))
  for (const folder of innerFirst) await deleteDirUpToBasePath(folder, appDirectory)
}

/** The blocks that are staged in temporary files of their own. */
function* stagedBlocks(progress: ProgressRecord) {
  if (!isLazyProgress(progress)) return
  for (const [filePath, { blocks }] of Object.entries(progress.files)) {
    for (const block of Object.values(blocks)) if (block.tempFileName !== filePath) yield block
  }
}

export interface RemovalByProgress {
  control: Pick<Control, 'appDirectory'>
  progress: ProgressRecord
  params: RemovalParams
}

/** Marks removed files in the record. False if it was stopped before the end. */
export async function removeFilesByProgress({
  control: { appDirectory },
  progress,
  params,
}: RemovalByProgress): Promise<boolean> {
  const remove = makeRemover(appDirectory, params)
  const obsoletePaths = Object.keys(progress.obsoleteFiles)
  for (const obsoletePath of obsoletePaths) {
    if (!params.isActive()) return false
    await remove(obsoletePath)
  }
  for (const block of stagedBlocks(progress)) {
    if (!params.isActive()) return false
    await remove(block.tempFileName)
    block.reconstructed = false
  }
  for (const [filePath, file] of Object.entries(progress.files)) {
    if (!params.isActive()) return false
    await remove(filePath)
    if (file.tempFileName) await remove(file.tempFileName)
    file.committed = false
    file.blocks = {}
    await params.onProgressFileRemoved?.()
  }
  if (!params.isActive()) return false
  await removeEmptyFolders(appDirectory, [...obsoletePaths, ...Object.keys(progress.files)])
  return true
}

export interface RemovalByManifest {
  control: Pick<Control, 'appDirectory'>
  manifest: unknown
  params: RemovalParams
}

/** False if it was stopped before the end, null if the manifest is invalid. */
export async function removeFilesByManifest({
  control: { appDirectory },
  manifest,
  params,
}: RemovalByManifest): Promise<boolean | null> {
  if (!BuildInfoManifestCodec.is(manifest)) return null
  const remove = makeRemover(appDirectory, params)
  const filePaths = manifest.files.map((file) => file.path)
  for (const filePath of filePaths) {
    if (!params.isActive()) return false
    await remove(filePath)
    await params.onProgressFileRemoved?.()
  }
  await removeEmptyFolders(appDirectory, filePaths)
  return true
}
