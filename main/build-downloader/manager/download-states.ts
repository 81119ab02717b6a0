/** Takes the pictures of a control that the action rules and the page look at. */
import type { Control } from '../../../shared/installers/control.ts'
import type { DownloadState, DownloadStateTree } from '../../../shared/installers/download-state.ts'
import { ProgressSummaryHelper } from '../../../shared/installers/progress-summary.ts'
import type { Progress } from '../../../shared/installers/progress.ts'
import type { ManagerState } from './manager-state.ts'

/** What works on the control spares the way through all files of its record. */
export const summarizeProgress = (state: ManagerState, controlId: string, progress: Progress) =>
  ProgressSummaryHelper.fromProgress(
    progress,
    state.installMap.getLockedResource(controlId) ??
      state.installationPreparationMap.getLockedResource(controlId),
  )

function describeControl(state: ManagerState, controlId: string, progress: Progress | null): DownloadState {
  return {
    controlId,
    control: state.controls.get(controlId) ?? null,
    progressShortSummary: progress && summarizeProgress(state, controlId, progress),
    installing: state.installMap.isLocked(controlId),
    preparing: state.installationPreparationMap.isLocked(controlId),
    uninstalling: state.uninstallMap.isLocked(controlId),
    verifying: state.verifyMap.isLocked(controlId),
    isRunning: state.executingMap.isLocked(controlId),
    isRunningMultiInstance: state.executingMultiInstance.includes(controlId),
  }
}

/** Answers at once from what is known. */
export function makeImmediateDownloadState(state: ManagerState, controlId: string): DownloadState {
  const control = state.controls.get(controlId)
  return describeControl(state, controlId, control ? state.progressCache.loadImmediate(control) : null)
}

export function makeImmediateDownloadStateTree(
  state: ManagerState,
  controlId: string,
  parentControlId = state.controls.get(controlId)?.parentControlId,
): DownloadStateTree {
  return {
    own: makeImmediateDownloadState(state, controlId),
    parent: parentControlId ? makeImmediateDownloadState(state, parentControlId) : null,
    children: childrenOf(state, controlId).map((child) => makeImmediateDownloadState(state, child.controlId)),
  }
}

/** Reads first what is not known yet. */
export async function makeDownloadStateTree(
  state: ManagerState,
  controlId: string,
  parentControlId = state.controls.get(controlId)?.parentControlId,
): Promise<DownloadStateTree> {
  const family = [state.controls.get(controlId), state.controls.get(parentControlId ?? '')]
  const known = [...family, ...childrenOf(state, controlId)].filter((control) => control !== undefined)
  await Promise.all(known.map((control) => state.progressCache.load(control)))
  return makeImmediateDownloadStateTree(state, controlId, parentControlId)
}

export const childrenOf = (state: ManagerState, controlId: string): Control[] =>
  [...state.controls.values()].filter((control) => control.parentControlId === controlId)
