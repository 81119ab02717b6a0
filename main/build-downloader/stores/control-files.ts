/** Loads and saves the files that the downloader keeps about one control. */
import { readdir, rm } from 'node:fs/promises'
import path from 'node:path'

import { BuildInfoManifestCodec } from '../../../shared/api/build-info/records.ts'
import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import type { Control } from '../../../shared/installers/control.ts'
import { DataSourceCodec } from '../../../shared/installers/data-source.ts'
import type { DataSource } from '../../../shared/installers/data-source.ts'
import { ProgressCodec } from '../../../shared/installers/progress.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import { loadImpl, syncImpl } from '../../files/single-file.ts'
import { resolveDataSourcePath, resolveManifestPath, resolveProgressPath } from './paths.ts'

/** Saving a record must not create the build's folder again, which the member may have moved away. */
const IN_ITS_FOLDER = { makesFolder: false }

export const loadProgress = (control: Control) => loadImpl(resolveProgressPath(control), ProgressCodec)
export const syncProgress = (control: Control, progress: ProgressRecord) =>
  syncImpl(resolveProgressPath(control), progress, IN_ITS_FOLDER)

export const loadManifest = (control: Pick<Control, 'appDirectory' | 'controlId'>) =>
  loadImpl(resolveManifestPath(control), BuildInfoManifestCodec)
export const syncManifest = (control: Control, manifest: BuildInfoManifest) =>
  syncImpl(resolveManifestPath(control), manifest, IN_ITS_FOLDER)

export const loadDataSource = (control: Control) => loadImpl(resolveDataSourcePath(control), DataSourceCodec)
export const syncDataSource = (control: Control, dataSource: DataSource) =>
  syncImpl(resolveDataSourcePath(control), dataSource, IN_ITS_FOLDER)

/** Removes the progress record last, because an interrupted removal cannot be repeated without it. */
export async function removeRecords(control: Control): Promise<void> {
  await removeUnfinishedWrites(control)
  for (const resolve of [resolveManifestPath, resolveDataSourcePath, resolveProgressPath]) {
    await rm(resolve(control), { force: true })
  }
}

/** If the hub is killed while it writes one of these files, an unfinished copy is left beside it. */
export async function removeUnfinishedWrites({ appDirectory, controlId }: Control): Promise<void> {
  const names = await readdir(appDirectory).catch(() => [])
  const unfinished = names.filter(
    (name) => name.startsWith(`${controlId}.`) && /\.[0-9a-f]{8}\.tmp$/.test(name),
  )
  await Promise.all(
    unfinished.map((name) => rm(path.join(appDirectory, name), { force: true }).catch(() => {})),
  )
}
