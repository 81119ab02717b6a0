/** Everything that the page asks of the smart-build installer, and all that it hears from it. */
import { BuildTargetCodec } from '../api/builds/build-target.ts'
import { TrackCodec } from '../api/tracks/records.ts'
import { endpoint, mappedPublication, publication } from '../bridge/channels.ts'
import type { Endpoint } from '../bridge/channels.ts'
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
import type { Codec, TypeOf } from '../core/codec.ts'
import type { Result } from '../core/result.ts'
import type { SpawnerErrorRecord } from '../frame/game-process.ts'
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

const controlId = text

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

const PREFIX = '/module/smartBuild'

const operation = <Argument, Reply>(
  name: string,
  argument: Codec<Argument>,
  reply: Codec<Reply>,
): Endpoint<Argument, Reply> => endpoint(`${PREFIX}/bridge/${name}`, argument, reply)

const toWatchers = <Payload>(name: string, payload: Codec<Payload>) =>
  mappedPublication(
    {
      subscribeChannel: `${PREFIX}/message/subscribe${name}`,
      publishChannel: `${PREFIX}/message/publish${name}`,
    },
    payload,
  )

const toAll = <Payload>(name: string, payload: Codec<Payload>) =>
  publication(`${PREFIX}/message/${name}`, payload)

export const SmartBuildChannels = {
  makeDownloadState: operation('makeDownloadState', controlId, SmartBuildStateCodec),
  isBuildRunning: operation('isBuildRunning', anything, boolean),
  isProcessRunning: operation('isProcessRunning', anything, boolean),
  addDownloadJob: operation('addDownloadJob', AddDownloadJobCodec, nothing),
  /** The entry for the staging disk, then the one for the cache. */
  checkIsAvailableDiskSpace: operation(
    'checkIsAvailableDiskSpace',
    DiskSpaceRequestCodec,
    trusted<Result<string, CheckAvailableDiskSpace[]>>(),
  ),
  getPredownloadInfo: operation(
    'getPredownloadInfo',
    SelectedBuildCodec,
    nullable(PreDownloadInfoOutCombineCodec),
  ),
  addUpdateDownloadJob: operation(
    'addUpdateDownloadJob',
    AddUpdateDownloadJobCodec,
    trusted<Result<null, SmartBuildControlBinding>>(),
  ),
  addRepairJob: operation('addRepairJob', controlId, nothing),
  addVerifyJob: operation('addVerifyJob', controlId, nothing),
  execute: operation(
    'execute',
    ExecuteRequestCodec,
    trusted<Result<null | SpawnerErrorRecord, { pid: number | undefined }>>(),
  ),
  renameFolder: operation(
    'renameFolder',
    record({ control: SmartBuildControlBindingCodec, name: text }),
    trusted<Result<unknown, null>>(),
  ),
  uninstall: operation('uninstall', SmartBuildUninstallCodec, trusted<Result<number | null, null>>()),
  cancelProgress: operation('cancelProgress', CancelProgressCodec, trusted<Result<number | null, null>>()),
  getLocalCacheDirectory: operation('getLocalCacheDirectory', anything, text),
  /** In bytes. */
  getSizeLocalCacheDirectory: operation('getSizeLocalCacheDirectory', anything, number),
  clearLocalCacheDirectory: operation('clearLocalCacheDirectory', anything, literal(true)),
  changeLocalCacheDirectory: operation('changeLocalCacheDirectory', text, trusted<Result<string, null>>()),
  generateControlId: operation('generateControlId', anything, text),
  /** The channel has always been spelled this way. */
  initiateMaximumSchedulerManagement: operation('initiateMximumSchedulerManagement', anything, nothing),
  stopMaximumSchedulerManagement: operation('stopMaximumSchedulerManagement', anything, nothing),
  /** A request, though its channel lies among the messages. Gives the path of the packed diagnostics. */
  getActiveDiagnostic: endpoint(`${PREFIX}/message/getActiveDiagnostic`, list(text), nullable(text)),

  /** Says only that the control's state is to be read again. */
  activity: toWatchers('Activity', nothing),
  downloadingStatus: toWatchers('DownloadingStatus', DownloadOutCombineCodec),
  stagingStatus: toWatchers('StagingStatus', DownloadOutCombineCodec),
  verifyStatus: toWatchers('VerifyStatus', VerifyRepairOutCombineCodec),
  repairStatus: toWatchers('RepairStatus', VerifyRepairOutCombineCodec),
  errorStatus: toWatchers('ErrorStatus', SmartBuildErrorCodec),
  /** Nothing is ever sent here. */
  preDownloadInfo: toWatchers('PreDownloadInfo', PreDownloadInfoOutCombineCodec),
  installationFinish: toAll('installationFinish', controlId),
  /** A job has ended and none waits. */
  processFinish: toAll('processFinish', literal('finishQueue')),
  executeFinish: toAll('executeFinish', ExecuteFinishMessageCodec),
  initiateMaximumSchedule: toAll('subscribeInitiateMaximumSchedule', InitiateMaximumScheduleMessageCodec),
  uninstallationFinish: toAll('uninstallationFinish', controlId),
}

/** The names under which the page knows these records. */
export const SmartBuildProgressCodec = DownloadOutCombineCodec
export type SmartBuildProgress = TypeOf<typeof SmartBuildProgressCodec>
export type { ExecuteRequest } from './download-manager-channels.ts'
