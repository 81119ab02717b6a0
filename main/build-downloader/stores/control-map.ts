/**
 * Loads and saves the map of everything that is installed. Without it, the hub would not know where any build is, so
 * there is a backup.
 */
import { rm } from 'node:fs/promises'

import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { ControlMapCodec, ControlMapHelper } from '../../../shared/installers/control.ts'
import type { ControlMap } from '../../../shared/installers/control.ts'
import { DMInitError } from '../../../shared/installers/store-errors.ts'
import { loadImpl, syncImpl } from '../../files/single-file.ts'
import type { SyncResult } from '../../files/single-file.ts'
import { resolveControlBackupPath, resolveControlPath } from './paths.ts'
import type { DownloaderPaths } from './paths.ts'

export const loadControlMap = (paths: DownloaderPaths, patience?: Clock) =>
  loadImpl(resolveControlPath(paths), ControlMapCodec, { patience })
export const syncControlMap = (paths: DownloaderPaths, map: ControlMap) =>
  syncImpl(resolveControlPath(paths), map)

export const loadControlMapBackup = (paths: DownloaderPaths) =>
  loadImpl(resolveControlBackupPath(paths), ControlMapCodec)
export const syncControlMapBackup = (paths: DownloaderPaths, map: ControlMap) =>
  syncImpl(resolveControlBackupPath(paths), map)

interface StartOptions {
  paths: DownloaderPaths
  clock?: Clock
  /** Called if the map is lost, because the bindings then belong to nothing any more. */
  dropBindings(): void
}

export async function readControlMapAtStart({
  paths,
  clock = systemClock,
  dropBindings,
}: StartOptions): Promise<Result<ReturnType<typeof DMInitError.make>, ControlMap>> {
  // If another program has locked the map, wait for it: the backup may lack the last change.
  const main = await loadControlMap(paths, clock)
  if (main.value) {
    await syncControlMapBackup(paths, main.value)
    return right(main.value)
  }
  if (!main.error) return right(ControlMapHelper.default())

  const backup = await loadControlMapBackup(paths)
  if (backup.value) return right(backup.value)
  if (main.error.load.data !== 'emptyFile') return left(DMInitError.make('ControlMap fails to load'))

  // A crash of the whole machine can leave an empty file.
  await rm(resolveControlPath(paths), { force: true })
  dropBindings()
  return right(ControlMapHelper.default())
}

/** Reads the saved file back first, because an unreadable one must not replace a good backup. */
export async function saveControlMap(paths: DownloaderPaths, map: ControlMap): Promise<SyncResult> {
  let result = await syncControlMap(paths, map)
  let { value } = await loadControlMap(paths)
  if (result.error && value) {
    // On a full disk the old backup makes room for the new file, which then makes room for a new backup.
    await rm(resolveControlBackupPath(paths), { force: true }).catch(() => {})
    result = await syncControlMap(paths, map)
    if (!result.error) value = map
  }
  if (value) await syncControlMapBackup(paths, value)
  return result
}
