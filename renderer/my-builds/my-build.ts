/** The data of an installed build, and what its row offers. */
import { BuildTargetHelper } from '../../shared/api/builds/build-target.ts'
import type { BuildComplete } from '../../shared/api/builds/records.ts'
import type { SmartBuildManifest } from '../../shared/api/smart-builds/records.ts'
import type { GameVersion } from '../../shared/api/versions/records.ts'
import { PLATFORM } from '../foundation/platforms/platforms.ts'
import {
  isInRepair,
  isUnfinished,
  listAvailableActions,
} from '../installation-orchestration/installation-orchestration.ts'
import type {
  AvailableAction,
  CardToken,
  InstalledBuild,
} from '../installation-orchestration/installation-orchestration.ts'

/** The data that changes only when a build is installed, removed or renamed. */
export interface BuildFacts {
  control: NonNullable<CardToken['control']>
  build: BuildComplete
  version: Pick<GameVersion, 'id' | 'version_string'>
  /** The studio has deleted the build. It is then described with the data on this machine. */
  isDeleted?: boolean
  /** Undefined until the backend has answered, or if it doesn't know. */
  sizeBytes: number | undefined
  /** How a smart build is started. Undefined until the backend has answered. */
  launch?: SmartBuildManifest['default_launch_process'] | undefined
}

export interface MyBuild extends BuildFacts {
  /** The build's state on this machine. */
  installed: InstalledBuild
  actions: readonly AvailableAction[]
}

export interface Host {
  platform: string
  arch: string
}

export function makeMyBuild(facts: BuildFacts, installed: InstalledBuild, host: Host): MyBuild {
  const { binding, smartBuildBinding, isGoing, isReplaced } = facts.control
  const actions = listAvailableActions({
    installed: {
      state: installed.state,
      isSmart: smartBuildBinding !== null,
      isRunningMultiInstance:
        installed.tree.own.isRunningMultiInstance || installed.smartState.isRunningMultiInstance,
      hasManifest: facts.sizeBytes !== undefined,
    },
    hasReference: !isGoing,
    // The build before an update has a row of its own.
    before: null,
    // This page shows only installed builds, and offers no other one in their place.
    offered: { isInstalled: true },
    isOnConsole: installed.isOnConsole,
    target: BuildTargetHelper.toPlatformArch(binding.criteria.target),
    host,
  })
  // The update removes a replaced build by itself, and needs its reference until then.
  return {
    ...facts,
    installed,
    actions: isReplaced ? actions.filter((name) => name !== 'uninstall') : actions,
  }
}

/** Decides what the last cell of a build's row offers. */
export function describeRow({ control, installed, actions }: MyBuild) {
  const { state, smartState, isOnConsole } = installed
  const can = (action: AvailableAction) => actions.includes(action)
  const isWorking = state === 'preparing' || state === 'verifying' || isInRepair(state)
  const isAtRest = !isWorking && !isUnfinished(state) && state !== 'removing'
  const isPlaying = can('playing')
  const canPlay = isAtRest && can('execute')
  const canRepair = isAtRest && can('repair')
  const hasMenu = canPlay || canRepair || (isAtRest && isPlaying)
  const isWhole = isAtRest && state !== 'absent' && state !== 'away' && state !== 'half removed'
  return {
    isPlaying,
    isServer: control.binding.criteria.target.startsWith(`${PLATFORM.windowsServer}::`),
    canPlay,
    canRepair,
    hasMenu,
    /**
     * Shown if uninstalling is the only possible action. The button is disabled while a devkit uses the build's
     * folder.
     */
    hasUninstall: isAtRest && !hasMenu && !control.isReplaced && (can('uninstall') || isOnConsole),
    /** Work is in progress or queued. A build whose check is queued can still be played. */
    hasWork: isWorking || isUnfinished(state) || smartState.onqueue,
    /** Whether the build can be selected for actions on several builds. */
    isSelectable:
      isWhole &&
      !control.isReplaced &&
      !isPlaying &&
      !smartState.onqueue &&
      (can('verify') || can('uninstall')),
  }
}
