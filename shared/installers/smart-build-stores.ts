/** Stores for smart builds: the installed builds, and the operations of the smart-build tool. */
import { BuildTargetCodec } from '../api/builds/build-target.ts'
import { TrackCodec } from '../api/tracks/records.ts'
import { channelTable, endpoint } from '../bridge/channels.ts'
import { boolean, list, nullable, number, optional, optionalOrNull, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { recordStoreLines } from './store-channels.ts'

const buildFields = {
  /** Null if the build was not installed from a track. */
  track: nullable(TrackCodec),
  gameId: text,
  gameVersionId: text,
  buildId: text,
  buildName: text,
}

export const ProgressSmartBuildCodec = record(
  { current_byte: number, total_byte: number, current_files: number, total_files: number },
  'ProgressSmartBuild',
)
export type ProgressSmartBuild = TypeOf<typeof ProgressSmartBuildCodec>

export const SmartBuildControlBindingCodec = record(
  {
    ...buildFields,
    /** The control id. */
    id: text,
    pathStaging: text,
    /** The build is completely in the tool's cache. */
    downloaded: boolean,
    /** The build is completely installed in `pathStaging`. */
    staged: boolean,
    /** A verification has found damaged files. */
    broken: boolean,
    /** The tool's id of the last download. Null until the tool has reported it. */
    operationId: nullable(text),
    target: BuildTargetCodec,
    /** In milliseconds since 1970. */
    latestDownloadDate: number,
    /** The progress of the paused download. */
    progress: nullable(ProgressSmartBuildCodec),
    paused: boolean,
    /** The download was started by an automatic update. */
    autoDownload: optional(boolean),
  },
  'SmartBuildControlBinding',
)
export type SmartBuildControlBinding = TypeOf<typeof SmartBuildControlBindingCodec>

export const ListByPropsSBControlBindingCodec = record(
  { gameId: nullable(text), gameVersionId: optionalOrNull(text), buildId: optional(text) },
  'ListByPropsSBControlBinding',
)
export type ListByPropsSBControlBinding = TypeOf<typeof ListByPropsSBControlBindingCodec>

export const SmartBuildControlBindingChannels = channelTable('/module/smartBuild-control-binding', {
  ...recordStoreLines(SmartBuildControlBindingCodec, 'id'),
  listByProps: endpoint(ListByPropsSBControlBindingCodec, list(SmartBuildControlBindingCodec)),
  getById: endpoint(text, nullable(SmartBuildControlBindingCodec)),
})

export const SmartBuildOperationDiagnosticCodec = record(
  {
    ...buildFields,
    operationId: text,
    /** The last known state, as written in the log. */
    status: text,
    /** When the record last changed, in milliseconds since 1970. */
    timestamp: number,
  },
  'SmartBuildOperationDiagnostic',
)
export type SmartBuildOperationDiagnostic = TypeOf<typeof SmartBuildOperationDiagnosticCodec>

export const OperationDiagnosticChannels = channelTable('/module/smartBuild-operation-diagnostic', {
  ...recordStoreLines(SmartBuildOperationDiagnosticCodec, 'operationId'),
  getById: endpoint(text, nullable(SmartBuildOperationDiagnosticCodec)),
})
