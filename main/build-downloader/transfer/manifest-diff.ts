import path from 'node:path'

import type { BuildInfoV2Manifest } from '../../../shared/api/build-info/records.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { beginTurn } from '../../../shared/core/turns.ts'
import { isInside, pathKey, resolveInside } from '../../files/inside.ts'

type FileList = Pick<BuildInfoV2Manifest, 'files'>

function listMissing(paths: readonly string[], after: FileList): string[] {
  if (paths.length === 0) return []
  const kept = new Set(after.files.map((file) => file.path))
  return paths.filter((filePath) => !kept.has(filePath))
}

/** In the old manifest's order. */
export const findDeletedFilePathsFromManifestDiff = (before: FileList, after: FileList): string[] =>
  listMissing(
    before.files.map((file) => file.path),
    after,
  )

/** All paths are new if there is no old manifest. */
export function findNewFilePathsFromManifestDiffSet(before: FileList | null, after: FileList): Set<string> {
  const known = new Set(before?.files.map((file) => file.path))
  return new Set(after.files.map((file) => file.path).filter((filePath) => !known.has(filePath)))
}

interface ObsoleteRequest {
  appDirectory: string
  manifest: BuildInfoV2Manifest
  existingManifest: BuildInfoV2Manifest | null
  /**
   * Paths in the stored progress record. If an update was interrupted early, the new manifest may already be saved,
   * and only this record still lists the old files.
   */
  installedPaths?: readonly string[]
}

/**
 * Lists the files that an update removes. Paths outside the build's folder are left out. So are files that the new
 * build has under a name that differs only in letter case, if the system ignores case.
 */
export async function listObsoletePaths(
  { appDirectory, manifest, existingManifest, installedPaths = [] }: ObsoleteRequest,
  platform: NodePlatform,
): Promise<string[]> {
  const named = (manifest.obsoleteFiles ?? []).map((file) => path.resolve(appDirectory, file.path))
  const dropped = [
    ...(existingManifest ? findDeletedFilePathsFromManifestDiff(existingManifest, manifest) : []),
    ...listMissing(installedPaths, manifest),
  ]
  const candidates = [...new Set([...named, ...dropped])]
  if (candidates.length === 0) return []
  const keyOf = (filePath: string) => pathKey(path.resolve(appDirectory, filePath), platform)
  const kept = new Set<string>()
  const turn = beginTurn()
  for (const file of manifest.files) {
    if (turn.isOver()) await turn.next()
    kept.add(keyOf(file.path))
  }
  return candidates.filter(
    (filePath) => isInside(appDirectory, path.resolve(appDirectory, filePath)) && !kept.has(keyOf(filePath)),
  )
}

/** The first path that leaves the build's folder, or null. */
export async function findPathOutside(appDirectory: string, paths: Iterable<string>): Promise<string | null> {
  const turn = beginTurn()
  for (const filePath of paths) {
    if (turn.isOver()) await turn.next()
    if (!resolveInside(appDirectory, filePath)) return filePath
  }
  return null
}
