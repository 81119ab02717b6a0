/** Everything that the page asks of the smart-build installer, and all that it hears from it. */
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

/** What is going on with one control. */
export const SmartBuildStateCodec = record(
  {
    controlId,
    downloading: boolean,
    uninstalling: boolean,
    staging: boolean,
    /** Waits for its turn: the installer does one thing at a time. */
    onqueue: boolean,
    verify: boolean,
    repair: boolean,
    /** False while the cache folder is being moved. */
    localCacheAvailability: boolean,
    /** The first session of the game runs. */
    isRunning: boolean,
    /** Any session of the game runs. */
    isRunningMultiInstance: boolean,
  },
  'SmartBuildState',
)
export type SmartBuildState = TypeOf<typeof SmartBuildStateCodec>

export const SmartBuildErrorCodec = record(
  {
    job: oneOf('Download', 'Staging', 'Verify', 'Repair'),
    /** The tool's exit code, or a `SMARTBUILD_ERROR_CODE`. */
    code: text,
    text: oneOf('Error CLI', 'Insufficient space', 'Error, pathname exceed 260 char'),
    availableDiskSpace: optional(list(CheckAvailableDiskSpaceCodec)),
  },
  'SmartBuildError',
)
export type SmartBuildError = TypeOf<typeof SmartBuildErrorCodec>

/** The purge of the cache waits for a running job, or has begun. */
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
  /** How far the download was when it was paused. */
  progress: optionalOrNull(ProgressSmartBuildCodec),
  /** Another build takes the place of this one; the time of the last download stays. */
  switchBuild: optionalOrNull(boolean),
})
export type AddUpdateDownloadJob = TypeOf<typeof AddUpdateDownloadJobCodec>

export const CancelProgressCodec = record({
  controlId,
  controlBinding: record({ pathStaging: text, operationId: nullable(text) }),
  /** With it the download is paused, without it everything is dropped. */
  progress: nullable(ProgressSmartBuildCodec),
})
export type CancelProgress = TypeOf<typeof CancelProgressCodec>

export const SmartBuildUninstallCodec = record({
  controlId,
  stageDir: text,
  /** Only forgets the build. */
  isKeepBuildBinary: optionalOrNull(boolean),
  /** Removes the whole folder, whatever else the member keeps in it. */
  isRemoveAll: optionalOrNull(boolean),
})
export type SmartBuildUninstall = TypeOf<typeof SmartBuildUninstallCodec>

export const SelectedBuildCodec = record({ selectedBuildId: text, selectedGameId: text })
export type SelectedBuild = TypeOf<typeof SelectedBuildCodec>

export const DiskSpaceRequestCodec = record({
  ...SelectedBuildCodec.fields,
  stagingPath: text,
  /** Counts when the tool cannot tell the build's size. */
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
      /** The entry for the staging disk, then the one for the cache. */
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
      /** Ends the first session of the game only. */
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
      /** The channel has always been spelled this way. */
      initiateMaximumSchedulerManagement: named('initiateMximumSchedulerManagement', endpoint(anything)),
      stopMaximumSchedulerManagement: endpoint(anything),

      /** Says only that the control's state is to be read again. */
      activity: mappedPublication(nothing),
      downloadingStatus: mappedPublication(DownloadOutCombineCodec),
      stagingStatus: mappedPublication(DownloadOutCombineCodec),
      verifyStatus: mappedPublication(VerifyRepairOutCombineCodec),
      repairStatus: mappedPublication(VerifyRepairOutCombineCodec),
      errorStatus: mappedPublication(SmartBuildErrorCodec),
      /** Nothing is ever sent here. */
      preDownloadInfo: mappedPublication(PreDownloadInfoOutCombineCodec),
      installationFinish: publication(controlId),
      /** A job has ended and none waits. */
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
  /** A request, though its channel lies among the messages. Gives the path of the packed diagnostics. */
  ...channelTable(
    { root: SMART_BUILD, requests: 'message' },
    { getActiveDiagnostic: endpoint(list(text), nullable(text)) },
  ),
}

/** The names under which the page knows these records. */
export const SmartBuildProgressCodec = DownloadOutCombineCodec
export type SmartBuildProgress = TypeOf<typeof SmartBuildProgressCodec>
export type { ExecuteRequest } from './download-manager-channels.ts'
