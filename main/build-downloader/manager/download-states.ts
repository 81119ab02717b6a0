/** Collects the state of a control for the action rules and for the page. */
import type { DownloadState, DownloadStateTree } from '../../../shared/installers/download-state.ts'
import { ControlRule } from '../../../shared/installers/download-rules.ts'
import { ProgressSummaryHelper } from '../../../shared/installers/progress-summary.ts'
import type { ProgressSummary } from '../../../shared/installers/progress-summary.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import type { Controls } from './controls.ts'
import type { ManagerLockViews } from './manager-locks.ts'

export interface DownloadStates {
  /** Loads missing records first. Only a DLC that is not installed yet needs `parentControlId`. */
  makeDownloadStateTree(controlId: string, parentControlId?: string | null): Promise<DownloadStateTree>
  /** Uses only what is in memory. */
  makeImmediateDownloadStateTree(controlId: string, parentControlId?: string | null): DownloadStateTree
  summarizeProgress(controlId: string, progress: ProgressRecord): ProgressSummary
}

/**
 * True if the build's progress record is missing or damaged. A record that another program has locked does not count,
 * because it can soon be read again.
 */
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

  /** The running install, if any, has a list of all blocks, which saves going through all files of the record. */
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
