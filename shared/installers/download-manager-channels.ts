/** Everything that the page asks of the plain-build downloader, and all that it hears from it. */
import type { BuildInfoManifest } from '../api/build-info/records.ts'
import { endpoint, mappedPublication, publication } from '../bridge/channels.ts'
import type { Endpoint } from '../bridge/channels.ts'
import {
  anything,
  boolean,
  dictionary,
  list,
  nothing,
  nullable,
  number,
  optional,
  optionalOrNull,
  record,
  text,
  trusted,
} from '../core/codec.ts'
import type { Codec, TypeOf } from '../core/codec.ts'
import type { Result } from '../core/result.ts'
import { SubprocessLogCodec } from '../frame/game-process.ts'
import type { SpawnerErrorRecord } from '../frame/game-process.ts'
import { ControlCodec } from './control.ts'
import type { Control } from './control.ts'
import { DownloadStateTreeCodec } from './download-state.ts'
import { InstallErrorsCodec } from './install-errors.ts'
import { InstallModeCodec } from './install-mode.ts'
import { InstallationPreparationCodec, InstallationStatusCodec } from './install-status.ts'
import { ProgressSummaryCodec } from './progress-summary.ts'
import { DMLoadError } from './store-errors.ts'
import type { DMLoadErrorRecord } from './store-errors.ts'
import { VerificationStatusUpdateCodec } from './verification.ts'

const controlId = text

/** What signed addresses of the build's blocks are asked for with. */
export const RuntimeDependenciesCodec = record({ namespace: text, buildId: text }, 'RuntimeDependencies')
export type RuntimeDependencies = TypeOf<typeof RuntimeDependenciesCodec>

const installFields = {
  // The manager answers a bad manifest with a failure of its own.
  manifest: anything,
  /** Kept with the progress of the install. */
  additionalData: optionalOrNull(dictionary(text)),
  runtimeDependencies: RuntimeDependenciesCodec,
}

export const InstallRequestCodec = record({
  controlId: optionalOrNull(text),
  appDirectory: text,
  ...installFields,
})
export type InstallRequest = TypeOf<typeof InstallRequestCodec>

export const RepairRequestCodec = record({ controlId, ...installFields })
export type RepairRequest = TypeOf<typeof RepairRequestCodec>

export const UpdateRequestCodec = record({ controlId, installMode: InstallModeCodec, ...installFields })
export type UpdateRequest = TypeOf<typeof UpdateRequestCodec>

export const ResumeRequestCodec = record({ controlId, runtimeDependencies: RuntimeDependenciesCodec })
export type ResumeRequest = TypeOf<typeof ResumeRequestCodec>

export const VerifyRequestCodec = record({ controlId, manifest: anything })
export type VerifyRequest = TypeOf<typeof VerifyRequestCodec>

export const UninstallRequestCodec = record({
  controlId,
  /** Removes the build's whole folder, whatever else the member keeps in it. */
  isRemoveAll: optionalOrNull(boolean),
  /** Only forgets the build. */
  isKeepBuildBinary: optionalOrNull(boolean),
})
export type UninstallRequest = TypeOf<typeof UninstallRequestCodec>

export const ExecuteRequestCodec = record({
  controlId,
  /** Relative to the build's folder. */
  entryPoint: text,
  /** The game's whole environment. */
  envVars: dictionary(text),
  launchArguments: list(text),
})
export type ExecuteRequest = TypeOf<typeof ExecuteRequestCodec>

export const ZipAppDataRequestCodec = record({
  controlId: optionalOrNull(text),
  outputName: text,
  additionalData: optional(anything),
  withSmartBuildLog: optionalOrNull(boolean),
  logAgeInDays: optionalOrNull(number),
  withOsInfo: optionalOrNull(boolean),
  /** True when it is left out. */
  withTracert: optionalOrNull(boolean),
})
export type ZipAppDataRequest = TypeOf<typeof ZipAppDataRequestCodec>

export const InstallationErrorsMessageCodec = record(
  { controlId, error: InstallErrorsCodec },
  'InstallationErrorsMessage',
)
export const ExecuteFinishMessageCodec = record({ id: text, resource: anything }, 'ExecuteFinishMessage')

const PREFIX = '/module/downloadManager'

const operation = <Argument, Reply>(
  name: string,
  argument: Codec<Argument>,
  reply: Codec<Reply>,
): Endpoint<Argument, Reply> => endpoint(`${PREFIX}/bridge/${name}`, argument, reply)

const toWatchers = <Payload>(subscribe: string, publish: string, payload: Codec<Payload>) =>
  mappedPublication(
    { subscribeChannel: `${PREFIX}/message/${subscribe}`, publishChannel: `${PREFIX}/message/${publish}` },
    payload,
  )

const toAll = <Payload>(name: string, payload: Codec<Payload>) =>
  publication(`${PREFIX}/message/${name}`, payload)

const success = trusted<Result<unknown, null>>()
const controlOrFailure = trusted<Result<unknown, Control>>()

export const DownloadManagerChannels = {
  /** In units of 1000 bytes per second; 0 stands for no limit. It pauses every running install. */
  setSpeedLimit: operation('setSpeedLimit', number, nothing),
  generateControlId: operation('generateControlId', anything, text),
  getControl: operation('getControl', controlId, nullable(ControlCodec)),
  getControls: operation('getControls', list(controlId), list(ControlCodec)),
  isBuildRunning: operation('isBuildRunning', anything, boolean),
  removeControl: operation('removeControl', controlId, nothing),
  execute: operation(
    'execute',
    ExecuteRequestCodec,
    trusted<Result<string | null | SpawnerErrorRecord, { pid: number | undefined }>>(),
  ),
  abortExecution: operation('abortExecution', record({ controlId }), trusted<Result<null, null>>()),
  install: operation('install', InstallRequestCodec, controlOrFailure),
  pauseInstallation: operation('pauseInstallation', record({ controlId }), success),
  resumeInstallation: operation('resumeInstallation', ResumeRequestCodec, controlOrFailure),
  repair: operation('repair', RepairRequestCodec, controlOrFailure),
  uninstall: operation('uninstall', UninstallRequestCodec, controlOrFailure),
  renameFolder: operation('renameFolder', record({ controlId, name: text }), success),
  update: operation('update', UpdateRequestCodec, controlOrFailure),
  verify: operation('verify', VerifyRequestCodec, controlOrFailure),
  createLinkDirectory: operation(
    'createLinkDirectory',
    record({ appDirectory: text, linkPath: text }),
    success,
  ),
  removeLinkDirectory: operation('removeLinkDirectory', record({ linkPath: text }), success),
  directMetadataAccessLoadManifest: operation(
    'directMetadataAccess/loadManifest',
    record({ appDirectory: text, controlId }),
    trusted<{ value: BuildInfoManifest | null; error: DMLoadErrorRecord | null }>(),
  ),
  /** Answered at once from what is known. */
  getDownloadStateTree: operation('getDownloadStateTree', controlId, DownloadStateTreeCodec),
  getLastProgressMapError: operation('getLastProgressMapError', controlId, nullable(DMLoadError.codec)),
  setLocalBlocksCache: operation('setLocalBlocksCache', list(text), nothing),
  getWrittenLocalData: operation('getWrittenLocalData', controlId, nullable(ProgressSummaryCodec)),
  /** Gives the path of the support bundle. */
  zipAppData: operation('zipAppData', ZipAppDataRequestCodec, text),

  /** Says only that the control's state is to be read again. */
  activity: toWatchers('subscribeActivity', 'publishActivity', nothing),
  // These two share a channel, each with its own watchers: a page tells their messages apart by their fields.
  installationStatus: toWatchers(
    'subscribeInstallationStatus',
    'publishInstallation',
    InstallationStatusCodec,
  ),
  installationPreparation: toWatchers(
    'subscribeInstallationPreparation',
    'publishInstallation',
    InstallationPreparationCodec,
  ),
  verificationStatus: toWatchers(
    'subscribeVerificationStatus',
    'publishVerificationStatus',
    VerificationStatusUpdateCodec,
  ),
  subprocessLog: toWatchers('subscribeSubprocessLog', 'publishSubprocessLog', SubprocessLogCodec),
  installationFinish: toAll('installationFinish', controlId),
  uninstallationFinish: toAll('uninstallationFinish', controlId),
  executeFinish: toAll('executeFinish', ExecuteFinishMessageCodec),
  installationErrors: toAll('subscribeInstallationErrors', InstallationErrorsMessageCodec),
  /** Nothing is ever sent here. */
  brokenFileLog: toAll('subscribeBrokenFileLog', anything),
}
