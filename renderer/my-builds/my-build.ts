/** What is known of an installed build, and what its row makes of that. */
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

/** What changes only when a build comes or goes, or is called otherwise. */
export interface BuildFacts {
  control: NonNullable<CardToken['control']>
  build: BuildComplete
  version: Pick<GameVersion, 'id' | 'version_string'>
  /** By the studio. Then the build is described by what this machine knows of it. */
  isDeleted?: boolean
  /** Undefined until the backend has told it, and where it cannot. */
  sizeBytes: number | undefined
  /** How a smart build starts, as soon as the backend has told it. */
  launch?: SmartBuildManifest['default_launch_process'] | undefined
}

export interface MyBuild extends BuildFacts {
  /** How it stands with its installer. */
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
    // It has a row of its own.
    before: null,
    // The page shows what is here, and offers no other build for it.
    offered: { isInstalled: true },
    isOnConsole: installed.isOnConsole,
    target: BuildTargetHelper.toPlatformArch(binding.criteria.target),
    host,
  })
  // The update removes it, and needs its reference until then.
  return {
    ...facts,
    installed,
    actions: isReplaced ? actions.filter((name) => name !== 'uninstall') : actions,
  }
}

/** What the last cell of a build's row offers. */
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
    /** Nothing else can be done with it here. While a devkit is served from its folder, not even that. */
    hasUninstall: isAtRest && !hasMenu && !control.isReplaced && (can('uninstall') || isOnConsole),
    /** Something is done with it, or will be: a check may wait beside a build that can be played. */
    hasWork: isWorking || isUnfinished(state) || smartState.onqueue,
    /** For what is done with several builds at once. */
    isSelectable:
      isWhole &&
      !control.isReplaced &&
      !isPlaying &&
      !smartState.onqueue &&
      (can('verify') || can('uninstall')),
  }
}
