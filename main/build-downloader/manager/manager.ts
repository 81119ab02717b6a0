/** The one owner of plain builds: what is installed, and everything that is done to it. */
import { randomUUID } from 'node:crypto'

import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Control, ControlMap } from '../../../shared/installers/control.ts'
import type { ZipAppDataRequest } from '../../../shared/installers/download-manager-channels.ts'
import type { DownloadStateTree } from '../../../shared/installers/download-state.ts'
import type { ProgressSummary } from '../../../shared/installers/progress-summary.ts'
import type { DMInitError } from '../../../shared/installers/store-errors.ts'
import { makeLaunches } from '../launch/launches.ts'
import type { LaunchOptions } from '../launch/launches.ts'
import { loadManifest, loadProgress, removeUnfinishedWrites } from '../stores/control-files.ts'
import { readControlMapAtStart } from '../stores/control-map.ts'
import type { DownloaderPaths } from '../stores/paths.ts'
import { makeProgressCache } from '../stores/progress-cache.ts'
import {
  createLinkDirectory,
  finishRenamings,
  markBroken,
  removeControl,
  removeLinkDirectory,
  renameFolder,
} from './controls.ts'
import { makeDownloadStateTree, makeImmediateDownloadStateTree } from './download-states.ts'
import { makeInstalls } from './installs.ts'
import type { InstallsOptions } from './install-controllers.ts'
import { makeManagerState } from './manager-state.ts'
import { makeRemovals } from './removals.ts'
import { zipAppData } from './support-bundle.ts'
import type { BundleTools } from './support-bundle.ts'
import { makeVerifications } from './verifications.ts'

export interface DownloadManagerOptions extends InstallsOptions, LaunchOptions {
  paths: DownloaderPaths
  dropBindings(): void
  bundleTools: BundleTools
}

export type DownloadManager = Awaited<ReturnType<typeof makeManager>>

/** Fails when the map of what is installed cannot be read, since starting without it would lose every build. */
export async function makeDownloadManager(
  options: DownloadManagerOptions,
): Promise<Result<ReturnType<typeof DMInitError.make>, DownloadManager>> {
  const controlMap = await readControlMapAtStart(options)
  return isLeft(controlMap) ? controlMap : right(await makeManager(options, controlMap.right))
}

async function makeManager(options: DownloadManagerOptions, controlMap: ControlMap) {
  const progressCache = makeProgressCache({ clock: options.clock })
  const state = makeManagerState({ paths: options.paths, controlMap, progressCache })
  await finishRenamings(state)
  for (const control of state.controls.values()) {
    await removeUnfinishedWrites(control)
    await progressCache.load(control)
  }

  const getControl = (controlId: string): Control | null => state.controls.get(controlId) ?? null

  return {
    ...state,
    ...makeInstalls(state, options),
    ...makeVerifications(state, options.checksums),
    ...makeRemovals(state, options.platform),
    ...makeLaunches(state, options),
    createLinkDirectory,
    removeLinkDirectory,
    directMetadataAccess: { loadManifest, loadProgress },
    generateControlId: (): string => randomUUID(),
    getControl,
    getControls: (controlIds: readonly string[]): Control[] =>
      [...new Set(controlIds)].map(getControl).filter((control) => control !== null),
    markBroken: (controlId: string) => markBroken(state, controlId),
    removeControl: (controlId: string) => removeControl(state, controlId),
    renameFolder: (renaming: Parameters<typeof renameFolder>[1]) => renameFolder(state, renaming),
    makeDownloadStateTree: (controlId: string): Promise<DownloadStateTree> =>
      makeDownloadStateTree(state, controlId),
    makeImmediateDownloadStateTree: (controlId: string): DownloadStateTree =>
      makeImmediateDownloadStateTree(state, controlId),
    zipAppData: (request: ZipAppDataRequest): Promise<string> =>
      zipAppData(getControl(request.controlId ?? ''), request, options.bundleTools),
    async getWrittenLocalData(controlId: string): Promise<ProgressSummary | null> {
      return (await makeDownloadStateTree(state, controlId)).own.progressShortSummary
    },
  }
}
