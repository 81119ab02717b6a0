/** Requests, progress and errors of build uploads. */
import { GamePlatformNamesCodec } from '../api/builds/build-target.ts'
import {
  anything,
  boolean,
  list,
  nameOf,
  nullable,
  number,
  optional,
  optionalOrNull,
  record,
  text,
  union,
} from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import { makeSerializableErrorCodec, noData } from '../core/errors.ts'

/** "buildinfo" for plain builds, "smartbuild" for smart builds. */
export const CommonUploadBackendEnum = Enum('buildinfo', 'smartbuild')

export const BuildInfoUploadBuildParamsCodec = record(
  {
    namespace: text,
    gameId: text,
    gameVersionId: text,
    /** The id of the build record to upload the files for. */
    gameBuildId: text,
    /** The path of the build's folder on this machine. */
    gameArchivePath: text,
    /** Relative to `gameArchivePath`. */
    entryPointPath: text,
    // Only used for smart builds.
    encryptionKey: optionalOrNull(text),
    priority: optionalOrNull(text),
  },
  'BuildInfoUploadBuildParams',
)
export type BuildInfoUploadBuildParams = TypeOf<typeof BuildInfoUploadBuildParamsCodec>

export const UploadRequestCodec = record(
  { type: nameOf(CommonUploadBackendEnum), param: BuildInfoUploadBuildParamsCodec },
  'UploadRequest',
)
export type UploadRequest = TypeOf<typeof UploadRequestCodec>

export const CommonUploadMessage = {
  ProgressCodec: record(
    {
      uploadedFile: number,
      totalFile: number,
      uploadedBytes: optional(number),
      totalBytes: optional(number),
    },
    'UploadProgress',
  ),
  OutCodec: text,
  ErrCodec: text,
}
export type UploadProgress = TypeOf<typeof CommonUploadMessage.ProgressCodec>

/** The result of an upload. `code` is null if a signal ended the tool. */
export const CommonUploadResultCodec = record(
  { type: nameOf(CommonUploadBackendEnum), code: nullable(number), canceled: boolean },
  'CommonUploadResult',
)
export type CommonUploadResult = TypeOf<typeof CommonUploadResultCodec>

/** A part of the tool's output, with the id of the upload. */
export const MessageWithIDCodec = record({ id: text, data: text }, 'MessageWithID')

/** The tool is not available for this system. */
export const UnsupportedArchError = makeSerializableErrorCodec('UnsupportedArchError', noData)
/** The tool could not be started. */
export const UnableToCallError = makeSerializableErrorCodec('UnableToCallError', anything)
export const CommonUploadCLIErrorCodec = union(UnsupportedArchError.codec, UnableToCallError.codec)

export const InvalidSessionError = makeSerializableErrorCodec('InvalidSessionError', noData)
export const BearerTokenFileInitFailedError = makeSerializableErrorCodec(
  'BearerTokenFileInitFailedError',
  noData,
)
export const FailedToWriteError = makeSerializableErrorCodec('FailedToWriteError', noData)
const UploadLogError = makeSerializableErrorCodec('FileLoggerInitError', anything)

export const CommonUploadErrorCodec = union(
  InvalidSessionError.codec,
  UploadLogError.codec,
  BearerTokenFileInitFailedError.codec,
  FailedToWriteError.codec,
  CommonUploadCLIErrorCodec,
)
export type CommonUploadError = TypeOf<typeof CommonUploadErrorCodec>

export const PlatformHintsDirQueryFailed = makeSerializableErrorCodec('DirQueryFailed', text)
export const PlatformHintsStatQueryFailed = makeSerializableErrorCodec('StatQueryFailed', text)
export const PlatformHintsNotDirectoryError = makeSerializableErrorCodec('NotDirectory', text)
export const PlatformHintsAbortedError = makeSerializableErrorCodec('AbortedError', noData)

export const PlatformHintsErrorsCodec = union(
  PlatformHintsDirQueryFailed.codec,
  PlatformHintsStatQueryFailed.codec,
  PlatformHintsNotDirectoryError.codec,
  PlatformHintsAbortedError.codec,
)
export type PlatformHintsError = TypeOf<typeof PlatformHintsErrorsCodec>

export const PlatformHintsCodec = record(
  {
    /** Sorted by likelihood: first the platforms, then the entry points of each platform. */
    hints: list(record({ platform: GamePlatformNamesCodec, filePaths: list(text) })),
    errors: list(record({ filePath: text, error: PlatformHintsErrorsCodec })),
  },
  'PlatformHints',
)
export type PlatformHints = TypeOf<typeof PlatformHintsCodec>
