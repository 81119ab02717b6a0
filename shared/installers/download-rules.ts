/** Decides which actions are possible for a plain build. The page and the main process use the same rules. */
import { memoize } from '../core/cache.ts'
import { Enum } from '../core/enum.ts'
import type { NameOf } from '../core/enum.ts'
import type { DownloadState, DownloadStateTree } from './download-state.ts'
import { ProgressStatus } from './progress.ts'
import type { ProgressShortSummary } from './progress-summary.ts'

export const DownloadManagerActions = Enum(
  'play',
  'install',
  'update',
  'repair',
  'pauseInstall',
  'resumeInstall',
  'verify',
  'uninstall',
  'removeControl',
)
export type DownloadManagerAction = NameOf<typeof DownloadManagerActions>

export const isProgressFinished = ({ status }: ProgressShortSummary): boolean =>
  status === ProgressStatus.installed

type StateTest = (state: DownloadState) => boolean

// Memoized, because the page calls these often while it renders the build cards.
export const isModifyingStorageExcludingInstalling: StateTest = memoize(
  (state) => state.preparing || state.uninstalling,
)
export const isModifyingStorage: StateTest = memoize(
  (state) => isModifyingStorageExcludingInstalling(state) || state.installing,
)
export const isIdleExecute: StateTest = memoize((state) => !isModifyingStorage(state) && !state.verifying)
/** `isRunning` is only about the first session of a game, which may end before the others. */
export const isPlayed = (state: Pick<DownloadState, 'isRunning' | 'isRunningMultiInstance'>): boolean =>
  state.isRunning || state.isRunningMultiInstance
export const isIdle: StateTest = memoize((state) => isIdleExecute(state) && !isPlayed(state))
export const isIdleExcludingInstalling: StateTest = memoize(
  (state) => !isModifyingStorageExcludingInstalling(state) && !state.verifying && !isPlayed(state),
)
export const controlUnhealthy: StateTest = memoize((state) => !!state.control && !state.progressShortSummary)
export const isInstalledSuccessfully: StateTest = memoize(
  ({ control, progressShortSummary: summary, ...state }) =>
    !!control &&
    !!summary &&
    !state.installing &&
    !state.preparing &&
    !state.uninstalling &&
    isProgressFinished(summary),
)

const parentPasses = ({ parent }: DownloadStateTree, test: StateTest): boolean => !parent || test(parent)
const childrenPass = ({ children }: DownloadStateTree, test: StateTest): boolean => children.every(test)
const familyPasses = (tree: DownloadStateTree, test: StateTest): boolean =>
  test(tree.own) && parentPasses(tree, test) && childrenPass(tree, test)

const ownHasStatus = ({ own }: DownloadStateTree, ...statuses: ProgressStatus[]): boolean =>
  !!own.progressShortSummary && statuses.includes(own.progressShortSummary.status)

type TreeRule = (tree: DownloadStateTree) => boolean

const canExecute: TreeRule = (tree) =>
  !!tree.own.control &&
  isIdleExecute(tree.own) &&
  childrenPass(tree, isIdleExecute) &&
  isInstalledSuccessfully(tree.own) &&
  childrenPass(tree, isInstalledSuccessfully)

const canInstall: TreeRule = (tree) =>
  !tree.own.control && parentPasses(tree, isInstalledSuccessfully) && familyPasses(tree, isIdle)

const canUpdate: TreeRule = (tree) =>
  ownHasStatus(tree, ProgressStatus.installed) && familyPasses(tree, isIdle)

/** Possible even while the game is running or being verified. */
const canRepair: TreeRule = (tree) =>
  ownHasStatus(tree, ProgressStatus.broken, ProgressStatus.repairing) && !isModifyingStorage(tree.own)

const canPauseInstallation: TreeRule = ({ own }) => !!own.progressShortSummary && own.installing

const canResumeInstallation: TreeRule = (tree) =>
  ownHasStatus(tree, ProgressStatus.installing, ProgressStatus.repairing) && familyPasses(tree, isIdle)

const canCancelInstallation: TreeRule = (tree) =>
  ownHasStatus(tree, ProgressStatus.installing, ProgressStatus.repairing) &&
  familyPasses(tree, isIdleExcludingInstalling)

const canVerify: TreeRule = (tree) =>
  ownHasStatus(tree, ProgressStatus.broken, ProgressStatus.installed, ProgressStatus.repairing) &&
  isIdle(tree.own) &&
  parentPasses(tree, (parent) => !isModifyingStorage(parent))

/** Null means that there is nothing to uninstall, false that it is not possible now. Error messages show the value. */
const canUninstall = (tree: DownloadStateTree): boolean | null => {
  if (!tree.own.control || !tree.own.progressShortSummary) return null
  return isIdle(tree.own) && childrenPass(tree, isIdle)
}

const canRemoveControl: TreeRule = memoize(({ own }) => isIdle(own) && controlUnhealthy(own))

const canAutoRemoveControl: TreeRule = memoize(
  ({ own }) => isIdle(own) && controlUnhealthy(own) && !own.uninstalling,
)

export const ControlRule = {
  canExecute,
  canInstall,
  canUpdate,
  canRepair,
  canPauseInstallation,
  canResumeInstallation,
  canCancelInstallation,
  canVerify,
  canUninstall,
  canRemoveControl,
  canAutoRemoveControl,
}

const RULE_OF_ACTION: Record<DownloadManagerAction, (tree: DownloadStateTree) => boolean | null> = {
  play: canExecute,
  install: canInstall,
  update: canUpdate,
  repair: canRepair,
  pauseInstall: canPauseInstallation,
  resumeInstall: canResumeInstallation,
  verify: canVerify,
  uninstall: canUninstall,
  removeControl: canRemoveControl,
}

/** In the order of `DownloadManagerActions`. */
export const deducePossibleActions = (tree: DownloadStateTree): DownloadManagerAction[] =>
  Object.values(DownloadManagerActions).filter((action) => RULE_OF_ACTION[action](tree))
