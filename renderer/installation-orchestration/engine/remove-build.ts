/** Removes a build from either installer. Only `moves.ts` decides that a build is removed. */
import { sleep } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { SmartBuildControlBinding } from '../../../shared/installers/smart-build-stores.ts'
import {
  downloadInstallationDirectoriesProxy,
  downloadManagerProxy,
  smartBuildControlBindingProxy,
  smartBuildManagerProxy,
} from '../../foundation/proxies/proxies.ts'
import type { BuildState } from '../installed/build-state.ts'
import { isOnConsole } from '../installed/console-activity.ts'
import { NOTHING_YET } from '../running/saved-progress.ts'
import { askBuildState, folderOf } from './installers.ts'
import type { RemovalOptions, Removed } from './removals.ts'
import { logStep } from './reports.ts'

const GONE: Removed = { is: 'gone' }
const endOf = (removal: Result<unknown, unknown>): Removed =>
  isLeft(removal) ? { is: 'failed', error: removal.left } : GONE

const IN_USE: ReadonlySet<BuildState> = new Set(['preparing', 'playing', 'verifying', 'repairing'])
const IS_COMING: ReadonlySet<BuildState> = new Set(['waiting', 'downloading', 'staging'])

export async function removeBuild(
  controlId: string,
  { logScope, ...options }: RemovalOptions & { logScope: string },
): Promise<Removed> {
  const state = await askBuildState(controlId)
  if (state === 'absent') return GONE
  const folder = await folderOf(controlId)
  const smartBinding = await smartBuildControlBindingProxy.getById(controlId)
  // The downloader can stop a repair, but the maker's tool cannot.
  const canBeStopped = state === 'repairing' && !smartBinding
  if ((IN_USE.has(state) && !canBeStopped) || (await isOnConsole(folder))) return { is: 'in use' }
  const reach = folder ? await findFolder(folder) : 'gone'
  if (reach === 'out of reach') {
    // The maker's tool downloads into its own cache, so it would go on downloading without the drive.
    if (smartBinding && IS_COMING.has(state)) await stopTool(smartBinding)
    // Do not forget the build: its files would stay on the drive for ever.
    return { is: reach }
  }
  const scope = logScope + (smartBinding ? 'SB ' : '')
  logStep(`${scope}Uninstalling...`, { controlId, stageDir: folder, ...options })
  const removed = smartBinding
    ? await removeSmartBuild(smartBinding, state, options)
    : await removePlainBuild(controlId, state, options)
  if (removed.is === 'gone') logStep(`${scope}Uninstalled`, { controlId, stageDir: folder })
  return removed
}

const { findFolder } = downloadInstallationDirectoriesProxy

/** In other states the installer may not have created the folder yet. */
const HAD_FOLDER: ReadonlySet<BuildState> = new Set(['ready', 'away'])

/** True if the member has deleted the build's folder by hand. */
export async function hasLostFolder(controlId: string): Promise<boolean> {
  if (!HAD_FOLDER.has(await askBuildState(controlId))) return false
  const folder = await folderOf(controlId)
  return folder !== '' && (await findFolder(folder)) === 'gone'
}

/** Passes any progress, since without one the installer would forget the build. */
const stopTool = (controlBinding: SmartBuildControlBinding) =>
  smartBuildManagerProxy.cancelProgress({
    controlId: controlBinding.id,
    controlBinding,
    progress: controlBinding.progress ?? NOTHING_YET,
  })

async function removeSmartBuild(
  controlBinding: SmartBuildControlBinding,
  state: BuildState,
  options: RemovalOptions,
): Promise<Removed> {
  const { id: controlId, pathStaging: stageDir } = controlBinding
  return endOf(
    IS_COMING.has(state)
      ? await smartBuildManagerProxy.cancelProgress({ controlId, controlBinding, progress: null })
      : await smartBuildManagerProxy.uninstall({ controlId, stageDir, ...options }),
  )
}

async function removePlainBuild(
  controlId: string,
  state: BuildState,
  options: RemovalOptions,
): Promise<Removed> {
  if (IS_COMING.has(state) || state === 'repairing') {
    await downloadManagerProxy.pauseInstallation({ controlId })
    return removePlainBuild(controlId, await untilNot(state, controlId), options)
  }
  if (state === 'absent') return GONE
  if (IN_USE.has(state)) return { is: 'in use' }
  if (await hasLostFolder(controlId)) {
    // The folder is gone, because of an earlier removal or because the member has deleted it.
    await downloadManagerProxy.removeControl(controlId)
    return GONE
  }
  if (state === 'removing') return untilForgotten(controlId)
  const begun = await downloadManagerProxy.uninstall({ controlId, ...options })
  if (!isLeft(begun)) return untilForgotten(controlId)
  // The build may have been started just now, or its drive was just connected and cannot be read completely yet.
  const now = await askBuildState(controlId)
  if (IN_USE.has(now)) return { is: 'in use' }
  return now === 'away' ? { is: 'out of reach' } : endOf(begun)
}

const LOOK_MS = 100
/** The installer forgets a build shortly after deleting its last file. */
const LAST_LOOKS = 10

async function untilNot(busy: BuildState, controlId: string): Promise<BuildState> {
  let state = await askBuildState(controlId)
  while (state === busy) {
    await sleep(LOOK_MS)
    state = await askBuildState(controlId)
  }
  return state
}

async function untilForgotten(controlId: string): Promise<Removed> {
  let state = await untilNot('removing', controlId)
  for (let looks = 0; looks < LAST_LOOKS && state !== 'absent'; looks++) {
    await sleep(LOOK_MS)
    state = await askBuildState(controlId)
  }
  return state === 'absent' ? GONE : { is: 'failed', error: state }
}
