/** The page's access to the smart-build installer. */
import { BuildTargetCodec } from '../api/builds/build-target.ts'
import { TrackCodec } from '../api/tracks/records.ts'
import { channelTable, endpoint, mappedPublication, named, publication } from '../bridge/channels.ts'
import {
  anything,
  boolean,
  list,
  literal,
  nothing,
  nullable,
  number,
  oneOf,
  optional,
  optionalOrNull,
  record,
  text,
  trusted,
} from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import type { Result } from '../core/result.ts'
import { SubprocessLogCodec } from '../frame/game-process.ts'
import type { SpawnerErrorRecord } from '../frame/game-process.ts'
import { ControlIdCodec } from './control.ts'
import { CheckAvailableDiskSpaceCodec } from './disk-check.ts'
import type { CheckAvailableDiskSpace } from './disk-check.ts'
import { ExecuteFinishMessageCodec, ExecuteRequestCodec } from './download-manager-channels.ts'
import { ProgressSmartBuildCodec, SmartBuildControlBindingCodec } from './smart-build-stores.ts'
import type { SmartBuildControlBinding } from './smart-build-stores.ts'
import {
  DownloadOutCombineCodec,
  PreDownloadInfoOutCombineCodec,
  VerifyRepairOutCombineCodec,
} from './tool-records.ts'

const controlId = ControlIdCodec

/** The current state of a control. */
export const SmartBuildStateCodec = record(
  {
    controlId,
    downloading: boolean,
    uninstalling: boolean,
    staging: boolean,
    /** Waiting in the queue. The installer runs one job at a time. */
    onqueue: boolean,
    verify: boolean,
    repair: boolean,
    /** False while the cache folder is being moved. */
    localCacheAvailability: boolean,
    /** The game's first session is running. */
    isRunning: boolean,
    /** At least one session of the game is running. */
    isRunningMultiInstance: boolean,
  },
  'SmartBuildState',
)
export type SmartBuildState = TypeOf<typeof SmartBuildStateCodec>

export const SmartBuildErrorCodec = record(
  {
    job: oneOf('Download', 'Staging', 'Verify', 'Repair'),
    /** The exit code of the smart-build tool, or a `SMARTBUILD_ERROR_CODE`. */
    code: text,
    text: oneOf('Error CLI', 'Insufficient space', 'Error, pathname exceed 260 char'),
    availableDiskSpace: optional(list(CheckAvailableDiskSpaceCodec)),
  },
  'SmartBuildError',
)
export type SmartBuildError = TypeOf<typeof SmartBuildErrorCodec>

/** The purge of the cache has started ("running") or is waiting for another job ("queue"). */
export const InitiateMaximumScheduleMessageCodec = record(
  { timestamp: number, status: oneOf('queue', 'running') },
  'InitiateMaximumScheduleMessage',
)
export type InitiateMaximumScheduleMessage = TypeOf<typeof InitiateMaximumScheduleMessageCodec>

const jobFields = {
  controlId,
  gameId: text,
  gameVersionId: text,
  buildId: text,
  buildName: text,
  target: BuildTargetCodec,
  track: optionalOrNull(TrackCodec),
}

export const AddDownloadJobCodec = record({
  ...jobFields,
  installDir: text,
  isAutoUpdate: optionalOrNull(boolean),
})
export type AddDownloadJob = TypeOf<typeof AddDownloadJobCodec>

export const AddUpdateDownloadJobCodec = record({
  ...jobFields,
  exactPathStaging: text,
  /** The progress of the paused download. */
  progress: optionalOrNull(ProgressSmartBuildCodec),
  /** Replaces the build with another one but keeps the time of the last download. */
  switchBuild: optionalOrNull(boolean),
})
export type AddUpdateDownloadJob = TypeOf<typeof AddUpdateDownloadJobCodec>

export const CancelProgressCodec = record({
  controlId,
  controlBinding: record({ pathStaging: text, operationId: nullable(text) }),
  /** If set, the download is paused. If null, it is cancelled and its files are removed. */
  progress: nullable(ProgressSmartBuildCodec),
})
export type CancelProgress = TypeOf<typeof CancelProgressCodec>

export const SmartBuildUninstallCodec = record({
  controlId,
  stageDir: text,
  /** Removes the build from the hub but keeps its files. */
  isKeepBuildBinary: optionalOrNull(boolean),
  /** Deletes the whole folder, including other files that the member keeps in it. */
  isRemoveAll: optionalOrNull(boolean),
})
export type SmartBuildUninstall = TypeOf<typeof SmartBuildUninstallCodec>

export const SelectedBuildCodec = record({ selectedBuildId: text, selectedGameId: text })
export type SelectedBuild = TypeOf<typeof SelectedBuildCodec>

export const DiskSpaceRequestCodec = record({
  ...SelectedBuildCodec.fields,
  stagingPath: text,
  /** Used if the tool can't determine the size of the build. */
  buildSize: number,
})
export type DiskSpaceRequest = TypeOf<typeof DiskSpaceRequestCodec>

const SMART_BUILD = '/module/smartBuild'

export const SmartBuildChannels = {
  ...channelTable(
    { root: SMART_BUILD, messages: 'message' },
    {
      makeDownloadState: endpoint(controlId, SmartBuildStateCodec),
      isBuildRunning: endpoint(anything, boolean),
      isProcessRunning: endpoint(anything, boolean),
      addDownloadJob: endpoint(AddDownloadJobCodec),
      /** Returns two entries: the staging disk, then the cache disk. */
      checkIsAvailableDiskSpace: endpoint(
        DiskSpaceRequestCodec,
        trusted<Result<string, CheckAvailableDiskSpace[]>>(),
      ),
      getPredownloadInfo: endpoint(SelectedBuildCodec, nullable(PreDownloadInfoOutCombineCodec)),
      addUpdateDownloadJob: endpoint(
        AddUpdateDownloadJobCodec,
        trusted<Result<null, SmartBuildControlBinding>>(),
      ),
      addRepairJob: endpoint(controlId),
      addVerifyJob: endpoint(controlId),
      execute: endpoint(ExecuteRequestCodec, trusted<Result<null | SpawnerErrorRecord, { pid: number }>>()),
      /** Only ends the first session of the game. */
      abortExecution: endpoint(record({ controlId }), trusted<Result<null, null>>()),
      renameFolder: endpoint(
        record({ control: SmartBuildControlBindingCodec, name: text }),
        trusted<Result<unknown, null>>(),
      ),
      uninstall: endpoint(SmartBuildUninstallCodec, trusted<Result<number | null, null>>()),
      cancelProgress: endpoint(CancelProgressCodec, trusted<Result<number | null, null>>()),
      getLocalCacheDirectory: endpoint(anything, text),
      /** In bytes. */
      getSizeLocalCacheDirectory: endpoint(anything, number),
      clearLocalCacheDirectory: endpoint(anything, literal(true)),
      changeLocalCacheDirectory: endpoint(text, trusted<Result<string, null>>()),
      generateControlId: endpoint(anything, text),
      /** The typo is part of the wire name. */
      initiateMaximumSchedulerManagement: named('initiateMximumSchedulerManagement', endpoint(anything)),
      stopMaximumSchedulerManagement: endpoint(anything),

      /** Only says that something has changed. Subscribers have to fetch the control's state. */
      activity: mappedPublication(nothing),
      downloadingStatus: mappedPublication(DownloadOutCombineCodec),
      stagingStatus: mappedPublication(DownloadOutCombineCodec),
      verifyStatus: mappedPublication(VerifyRepairOutCombineCodec),
      repairStatus: mappedPublication(VerifyRepairOutCombineCodec),
      errorStatus: mappedPublication(SmartBuildErrorCodec),
      /** Never sent. */
      preDownloadInfo: mappedPublication(PreDownloadInfoOutCombineCodec),
      installationFinish: publication(controlId),
      /** Sent when a job has ended and the queue is empty. */
      processFinish: publication(literal('finishQueue')),
      subprocessLog: mappedPublication(SubprocessLogCodec),
      executeFinish: publication(ExecuteFinishMessageCodec),
      initiateMaximumSchedule: named(
        'subscribeInitiateMaximumSchedule',
        publication(InitiateMaximumScheduleMessageCodec),
      ),
      uninstallationFinish: publication(controlId),
    },
  ),
  /** An endpoint whose wire name is that of a message. Returns the path of the packed diagnostics. */
  ...channelTable(
    { root: SMART_BUILD, requests: 'message' },
    { getActiveDiagnostic: endpoint(list(text), nullable(text)) },
  ),
}

/** The page uses these records under other names. */
export const SmartBuildProgressCodec = DownloadOutCombineCodec
export type SmartBuildProgress = TypeOf<typeof SmartBuildProgressCodec>
export type { ExecuteRequest } from './download-manager-channels.ts'
