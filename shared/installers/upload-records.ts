/** Uploads of builds: what is asked for, what is told on the way, and what can go wrong. */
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

/** Plain builds go as "buildinfo", builds that the maker's tool installs as "smartbuild". */
export const CommonUploadBackendEnum = Enum('buildinfo', 'smartbuild')

export const BuildInfoUploadBuildParamsCodec = record(
  {
    namespace: text,
    gameId: text,
    gameVersionId: text,
    /** The build's record, which receives the files. */
    gameBuildId: text,
    /** The folder of the build on this machine. */
    gameArchivePath: text,
    /** Relative to that folder. */
    entryPointPath: text,
    // Plain builds know neither of these.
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

/** The end of an upload. The code is null when a signal ended the tool. */
export const CommonUploadResultCodec = record(
  { type: nameOf(CommonUploadBackendEnum), code: nullable(number), canceled: boolean },
  'CommonUploadResult',
)
export type CommonUploadResult = TypeOf<typeof CommonUploadResultCodec>

/** A piece of what the tool wrote, with the upload's id. */
export const MessageWithIDCodec = record({ id: text, data: text }, 'MessageWithID')

/** There is no tool for this system. */
export const UnsupportedArchError = makeSerializableErrorCodec('UnsupportedArchError', noData)
/** The tool did not start. */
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
    /** The likeliest platform first, and of each platform the likeliest entry point. */
    hints: list(record({ platform: GamePlatformNamesCodec, filePaths: list(text) })),
    errors: list(record({ filePath: text, error: PlatformHintsErrorsCodec })),
  },
  'PlatformHints',
)
export type PlatformHints = TypeOf<typeof PlatformHintsCodec>
