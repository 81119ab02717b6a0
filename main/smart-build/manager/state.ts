/** What the parts of the smart-build installer share: which job works on which build, and the events. */
import type { Clock } from '../../../shared/core/clock.ts'
import { decodeJson } from '../../../shared/core/codec.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { MapResourceLock } from '../../../shared/core/locks.ts'
import { rightOrNull } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { SubprocessLog } from '../../../shared/frame/game-process.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { AppSettingCodec, SETTING_STATE_KEY } from '../../../shared/frame/settings.ts'
import type { StoredAppSetting } from '../../../shared/frame/settings.ts'
import type {
  InitiateMaximumScheduleMessage,
  SmartBuildError,
} from '../../../shared/installers/smart-build-channels.ts'
import type { ProgressSmartBuild } from '../../../shared/installers/smart-build-stores.ts'
import type { DownloadOutCombine, VerifyRepairOutCombine } from '../../../shared/installers/tool-records.ts'
import type { SpawnController } from '../../build-downloader/launch/launch.ts'
import type { HeldBuilds } from '../../build-downloader/held-builds/held-builds.ts'
import type { DiskSpace, FindFolder, UsedFolders } from '../../build-downloader/folders/folders.ts'
import type { FolderFacts } from '../../frame/data-folders/own-folders.ts'
import type { StateManager } from '../../frame/named-states/named-states.ts'
import type { DesktopNotification } from '../../frame/notifications/notifications.ts'
import type { Spawner } from '../../processes/spawner.ts'
import type { StoredControlBindings } from '../stores/control-bindings.ts'
import type { LocalCacheDirPaths } from '../stores/local-cache-directory.ts'
import type { SmartBuildOperationDiagnosticMap } from '../stores/operation-diagnostics.ts'
import type { ExitCode, ToolBindings } from '../tool/tool.ts'
import type { Job } from './jobs.ts'

export interface SmartBuildManagerOptions {
  clock: Clock
  platform: NodePlatform
  /** Also reads what games print, to find out why a game fails. */
  isVerbose: boolean
  smartBuildControlBindingMap: StoredControlBindings
  /** The bindings of all builds, including the smart ones. */
  controlBindingMap: { remove(controlId: string): unknown }
  smartBuildOperationDiagnosticMap: SmartBuildOperationDiagnosticMap
  libsBindingsStore: Pick<ToolBindings, 'nimbrelCLISmartBuildBinding'>
  apiParamUnauthorized: { urls: { baseUrl: string } }
  asyncSessionGet(): Promise<{ access_token: string; namespace: string } | null>
  /** Renews the session. */
  onUnauthorized(): Promise<unknown>
  localCacheDir: LocalCacheDirPaths
  desktopNotification: DesktopNotification
  stateManager: Pick<StateManager, 'loadPersistentNamedState'>
  downloadInstallationDirectories: Pick<DiskSpace, 'getDiskUsage'>
  usedFolders: UsedFolders
  findFolder: FindFolder
  heldBuilds: HeldBuilds
  /** Shows which folders belong to the member or the system. The hub never removes those as a whole. */
  machine: FolderFacts
  spawner: Spawner
}

interface Progress<Message> {
  controlId: string
  progress: Message
}

export interface SmartBuildEvents {
  download: Progress<DownloadOutCombine>
  staging: Progress<DownloadOutCombine>
  verify: Progress<VerifyRepairOutCombine>
  repair: Progress<VerifyRepairOutCombine>
  error: { controlId: string; details: SmartBuildError }
  /** The control's state has changed and has to be read again. */
  activity: { controlId: string }
  subprocessLog: { controlId: string; message: SubprocessLog }
  installationFinish: { controlId: string }
  /** Also emitted after an uninstall that has failed. */
  uninstalled: string
  /** A job has ended and no other is waiting. */
  processFinish: null
  initiateMaximumSchedule: InitiateMaximumScheduleMessage
}

/** Marks a build as if nothing of it were on disk, so that it is downloaded and staged from the beginning. */
export const notInstalled = {
  downloaded: false,
  staged: false,
  broken: false,
  paused: false,
  operationId: null,
  progress: null,
}

export type SmartBuildManagerState = ReturnType<typeof makeSmartBuildState>

export function makeSmartBuildState(options: SmartBuildManagerOptions, cacheFolder: string) {
  const events = new BaseAppEvent<SmartBuildEvents>()
  const { smartBuildControlBindingMap, controlBindingMap, smartBuildOperationDiagnosticMap } = options
  const jobLocks = {
    downloadSimpleMap: new MapResourceLock<Job>(),
    stagingMap: new MapResourceLock<Job>(),
    verifyMap: new MapResourceLock<Job>(),
    repairMap: new MapResourceLock<Job>(),
    purgeMap: new MapResourceLock<Job>(),
  }
  const downloadProgress = new Map<string, ProgressSmartBuild>()
  const tellActivity = (controlId: string) => events.emit('activity', { controlId })

  function release(lock: MapResourceLock<Job>, job: Job): void {
    if (lock.getLockedResource(job.key) !== job) return
    lock.unlockManually(job.key)
    if (lock === jobLocks.downloadSimpleMap) downloadProgress.delete(job.key)
    tellActivity(job.key)
  }

  return {
    ...jobLocks,
    events,
    /** The folder in which the tool keeps its downloads. */
    cache: { folder: cacheFolder, isMoving: false },
    executingMap: new MapResourceLock<SpawnController>(),
    /** The progress of each running download. */
    downloadProgress,
    /** The running removals. Until one has ended, its build is known, but not as installed. */
    removals: new Map<string, Promise<Result<ExitCode, null>>>(),
    /** The running renamings of folders. */
    renamings: new Map<string, Promise<Result<unknown, null>>>(),
    /** A control id for every running session. */
    executingMultiInstance: [] as string[],
    tellActivity,
    /**
     * Shows what the job is doing, until it is released or the job ends. Each step calls this first, long before its
     * tool runs: the page takes a build that is neither complete nor busy for an interrupted install.
     */
    hold(lock: MapResourceLock<Job>, job: Job): void {
      lock.lockManually(job.key, job)
      tellActivity(job.key)
    },
    release,
    releaseAll(job: Job): void {
      for (const lock of Object.values(jobLocks)) release(lock, job)
    },
    isAnyJobRunning: (): boolean => Object.values(jobLocks).some((lock) => lock.mapLock.size > 0),

    tellError(controlId: string, details: SmartBuildError): void {
      events.emit('error', { controlId, details })
    },
    /** A build without an operation of the tool has no diagnostics to send. */
    noteOperation(operationId: string | null | undefined, status: string): void {
      if (!operationId) return
      smartBuildOperationDiagnosticMap.update({ operationId, status, timestamp: options.clock.now() })
    },
    /** Saves how far its download is, so that it can be resumed. */
    pauseBuild(id: string): void {
      const progress = downloadProgress.get(id)
      smartBuildControlBindingMap.update({ id, paused: true, ...(progress && { progress }) })
    },
    /** For a failed install. Only its diagnostics are kept. */
    forgetBuild(controlId: string): void {
      smartBuildControlBindingMap.remove(controlId)
      controlBindingMap.remove(controlId)
    },
    /** Null if the settings cannot be read. */
    async readSettings(): Promise<StoredAppSetting | null> {
      const stored = await options.stateManager.loadPersistentNamedState({ key: [SETTING_STATE_KEY] })
      return decodeJson(AppSettingCodec, rightOrNull(stored) ?? '')
    },
  }
}
