/** What is kept about smart builds: the installed ones, and every operation of the maker's tool. */
import { BuildTargetCodec } from '../api/builds/build-target.ts'
import { TrackCodec } from '../api/tracks/records.ts'
import { channelTable, endpoint } from '../bridge/channels.ts'
import { boolean, list, nullable, number, optional, optionalOrNull, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { recordStoreLines } from './store-channels.ts'

const buildFields = {
  /** Null for a build that was installed on its own. */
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
    /** The tool has fetched the build into its cache. */
    downloaded: boolean,
    /** The build stands complete in `pathStaging`. */
    staged: boolean,
    /** A verification has found it damaged. */
    broken: boolean,
    /** The tool's own id of the latest download, once it has told it. */
    operationId: nullable(text),
    target: BuildTargetCodec,
    /** In milliseconds since 1970. */
    latestDownloadDate: number,
    /** How far the download was when it was paused. */
    progress: nullable(ProgressSmartBuildCodec),
    paused: boolean,
    /** An automatic update has started the download. */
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
    /** The last known state, in the words of the log. */
    status: text,
    /** Of the last change, in milliseconds since 1970. */
    timestamp: number,
  },
  'SmartBuildOperationDiagnostic',
)
export type SmartBuildOperationDiagnostic = TypeOf<typeof SmartBuildOperationDiagnosticCodec>

export const OperationDiagnosticChannels = channelTable('/module/smartBuild-operation-diagnostic', {
  ...recordStoreLines(SmartBuildOperationDiagnosticCodec, 'operationId'),
  getById: endpoint(text, nullable(SmartBuildOperationDiagnosticCodec)),
})
