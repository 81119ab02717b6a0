/** Takes the pictures of a control that the action rules and the page look at. */
import type { DownloadState, DownloadStateTree } from '../../../shared/installers/download-state.ts'
import { ControlRule } from '../../../shared/installers/download-rules.ts'
import { ProgressSummaryHelper } from '../../../shared/installers/progress-summary.ts'
import type { ProgressSummary } from '../../../shared/installers/progress-summary.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import type { Controls } from './controls.ts'
import type { ManagerLockViews } from './manager-locks.ts'

export interface DownloadStates {
  /** Reads first what is not known yet. A DLC that is not installed yet has its parent named. */
  makeDownloadStateTree(controlId: string, parentControlId?: string | null): Promise<DownloadStateTree>
  /** Answers at once from what is known. */
  makeImmediateDownloadStateTree(controlId: string, parentControlId?: string | null): DownloadStateTree
  summarizeProgress(controlId: string, progress: ProgressRecord): ProgressSummary
}

/** A record that another program holds can be read again soon. Any other is gone, or damaged for good. */
export function hasLostProgress(
  tree: DownloadStateTree,
  { lastLoadErrorMap }: Pick<ProgressCache, 'lastLoadErrorMap'>,
): boolean {
  const reason = lastLoadErrorMap.get(tree.own.controlId)?.load.data
  return ControlRule.canRemoveControl(tree) && reason !== 'cannotReadFile' && reason !== 'unknown'
}

interface DownloadStatesParts {
  controls: Pick<Controls, 'getControl' | 'childrenOf'>
  progressCache: Pick<ProgressCache, 'load' | 'loadImmediate'>
  locks: ManagerLockViews
}

export function makeDownloadStates({ controls, progressCache, locks }: DownloadStatesParts): DownloadStates {
  const { getControl, childrenOf } = controls

  /** What works on the control spares the way through all files of its record. */
  const summarizeProgress = (controlId: string, progress: ProgressRecord) =>
    ProgressSummaryHelper.fromProgress(
      progress,
      locks.installMap.getLockedResource(controlId) ??
        locks.installationPreparationMap.getLockedResource(controlId),
    )

  function makeState(controlId: string): DownloadState {
    const control = getControl(controlId)
    const progress = control && progressCache.loadImmediate(control)
    return {
      controlId,
      control,
      progressShortSummary: progress && summarizeProgress(controlId, progress),
      installing: locks.installMap.isLocked(controlId),
      preparing: locks.installationPreparationMap.isLocked(controlId),
      uninstalling: locks.uninstallMap.isLocked(controlId),
      verifying: locks.verifyMap.isLocked(controlId),
      isRunning: locks.executingMap.isLocked(controlId),
      isRunningMultiInstance: locks.executingMultiInstance.includes(controlId),
    }
  }

  const parentOf = (controlId: string) => getControl(controlId)?.parentControlId

  function makeImmediateDownloadStateTree(controlId: string, parentControlId = parentOf(controlId)) {
    return {
      own: makeState(controlId),
      parent: parentControlId ? makeState(parentControlId) : null,
      children: childrenOf(controlId).map((child) => makeState(child.controlId)),
    }
  }

  return {
    summarizeProgress,
    makeImmediateDownloadStateTree,
    async makeDownloadStateTree(controlId, parentControlId = parentOf(controlId)) {
      const family = [getControl(controlId), getControl(parentControlId ?? ''), ...childrenOf(controlId)]
      const known = family.filter((control) => control !== null)
      await Promise.all(known.map((control) => progressCache.load(control)))
      return makeImmediateDownloadStateTree(controlId, parentControlId)
    },
  }
}
