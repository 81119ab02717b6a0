/**
 * Installs, updates, repairs and resumes builds. The calls return once the work is refused or prepared; the transfer
 * continues in the background.
 */
import { randomUUID } from 'node:crypto'

import { BuildInfoManifestCodec, DiffCacheCodec } from '../../../shared/api/build-info/records.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import { ControlRule } from '../../../shared/installers/download-rules.ts'
import type {
  InstallRequest,
  RepairRequest,
  ResumeRequest,
  UpdateRequest,
} from '../../../shared/installers/download-manager-channels.ts'
import {
  makeDiffCacheInvalid,
  makeDMDriveAway,
  makeDMFolderRefused,
  makeDMInstallManifestInvalid,
} from '../../../shared/installers/store-errors.ts'
import { hasNoPlace } from '../folders/folders.ts'
import type { FindFolder, UsedFolders } from '../folders/folders.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import type { DownloadStates } from './download-states.ts'
import type { Installed, InstallRuns, RunRule } from './install-runs.ts'
import { replaceLostRecord } from './lost-record.ts'
import type { NewInstalls } from './new-installs.ts'

export interface Installs {
  install(request: InstallRequest): Installed
  installDLC(request: DLCRequest): Installed
  update(request: UpdateRequest): Installed
  repair(request: RepairRequest): Installed
  resumeInstallation(request: ResumeRequest): Installed
  pauseInstallation(request: { controlId: string }): Promise<Result<null, null>>
}

type DLCRequest = Pick<InstallRequest, 'manifest' | 'runtimeDependencies'> & { parentControlId: string }

interface InstallsParts {
  runs: Pick<InstallRuns, 'start' | 'resume' | 'pause'>
  newInstalls: Pick<NewInstalls, 'begin' | 'end'>
  states: Pick<DownloadStates, 'makeDownloadStateTree'>
  progressCache: Pick<ProgressCache, 'load' | 'hardSync' | 'lastLoadErrorMap'>
  findFolder: FindFolder
  usedFolders: Pick<UsedFolders, 'findSharers'>
}

const CLEAN = { t: 'CLEANINSTALL' } as const

export function makeInstalls(parts: InstallsParts): Installs {
  const { runs, newInstalls, states, progressCache, findFolder, usedFolders } = parts
  const { makeDownloadStateTree } = states

  /** Returns the control if the rule allows the action, and no other build uses its folder. */
  async function findAllowed(controlId: string, rule: RunRule): Promise<Result<unknown, Control>> {
    const tree = await makeDownloadStateTree(controlId)
    const { control } = tree.own
    // If its drive is disconnected, a build seems to have lost all files. They would be downloaded again, onto the
    // drive below the mount point.
    const isAllowed = control && rule(tree) && (await findFolder(control.appDirectory)) !== 'out of reach'
    if (!isAllowed) return left(null)
    const { appDirectory, parentControlId } = control
    // Earlier versions of the hub could install two builds into one folder. This one would overwrite the other's files.
    const isShared = usedFolders.findSharers(appDirectory, parentControlId ?? controlId).length > 0
    return isShared ? left(makeDMFolderRefused(appDirectory)) : right(control)
  }

  return {
    async install({ controlId, appDirectory, manifest, ...request }) {
      if (controlId && !ControlRule.canInstall(await makeDownloadStateTree(controlId))) return left(null)
      if (!BuildInfoManifestCodec.is(manifest)) return left(makeDMInstallManifestInvalid())
      const control = { appDirectory, controlId: controlId || randomUUID() }
      if (!(await newInstalls.begin(control))) return left(makeDMFolderRefused(appDirectory))
      if (await hasNoPlace(findFolder, appDirectory, { isNew: true })) {
        newInstalls.end(control)
        return left(makeDMDriveAway(appDirectory))
      }
      return runs.start({
        ...request,
        control,
        manifest,
        installMode: CLEAN,
        mayStart: ControlRule.canInstall,
        isAnnounced: true,
        onEnd: () => newInstalls.end(control),
      })
    },

    async installDLC({ parentControlId, manifest, runtimeDependencies }) {
      const controlId = randomUUID()
      const tree = await makeDownloadStateTree(controlId, parentControlId)
      const parent = tree.parent?.control
      if (!parent || !ControlRule.canInstall(tree)) return left(null)
      if (!BuildInfoManifestCodec.is(manifest)) return left(makeDMInstallManifestInvalid())
      const { appDirectory } = parent
      return runs.start({
        control: { appDirectory, appLinkDirectory: null, controlId, parentControlId } as Control,
        manifest,
        runtimeDependencies,
        installMode: CLEAN,
        mayStart: ControlRule.canInstall,
        isAnnounced: false,
      })
    },

    async update({ controlId, manifest, installMode, ...request }) {
      const mayStart = ControlRule.canUpdate
      const allowed = await findAllowed(controlId, mayStart)
      if (isLeft(allowed)) return allowed
      const control = allowed.right
      if (!BuildInfoManifestCodec.is(manifest)) return left(makeDMInstallManifestInvalid())
      if (installMode.t === 'WITHDIFFCACHE' && !DiffCacheCodec.is(installMode.diff)) {
        return left(makeDiffCacheInvalid())
      }
      return runs.start({ ...request, control, manifest, installMode, mayStart, isAnnounced: true })
    },

    async repair({ controlId, manifest, ...request }) {
      if (!BuildInfoManifestCodec.is(manifest)) return left(null)
      await replaceLostRecord(parts, controlId, manifest)
      const mayStart = ControlRule.canRepair
      const allowed = await findAllowed(controlId, mayStart)
      if (isLeft(allowed)) return allowed
      const control = allowed.right
      const installMode = { t: 'LOCALDIFFCACHE' } as const
      return runs.start({
        ...request,
        control,
        manifest,
        installMode,
        isRepair: true,
        mayStart,
        isAnnounced: false,
      })
    },

    async resumeInstallation({ controlId, runtimeDependencies }) {
      const mayStart = ControlRule.canResumeInstallation
      const allowed = await findAllowed(controlId, mayStart)
      if (isLeft(allowed)) return allowed
      const control = allowed.right
      const progress = await progressCache.load(control)
      if (!progress) return left(null)
      return runs.resume({ control, progress, runtimeDependencies, mayStart, isAnnounced: true })
    },

    async pauseInstallation({ controlId }) {
      const tree = await makeDownloadStateTree(controlId)
      return ControlRule.canPauseInstallation(tree) && runs.pause(controlId) ? right(null) : left(null)
    },
  }
}
