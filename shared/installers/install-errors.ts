/**
 * All errors of the install engine. Their signs decide whether an install continues. The page only receives errors
 * that `InstallErrorsCodec` accepts.
 */
import { anything, number, record, text, union } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../core/errors.ts'
import { left } from '../core/result.ts'
import type { Result } from '../core/result.ts'
import { ExtendedFetchErrorsCodec } from '../request/failures.ts'
import { FileAccessError } from './file-access-error.ts'

/** The install was stopped. Never shown to the member. */
export const PatchStopInterrupt = makeSerializableErrorCodec('PatchStopInterrupt', noData)

/**
 * No signed address is available, because nobody is signed in, the backend call failed, or the reply lacks the file.
 */
export const MissingKeyAfterFetchError = makeSerializableErrorCodec('MissingKeyAfterFetchError', text)
export const SecureURLRetrievalErrorCodec = union(ExtendedFetchErrorsCodec, MissingKeyAfterFetchError.codec)
export type SecureURLRetrievalError = TypeOf<typeof SecureURLRetrievalErrorCodec>

export const PatchErrorLocalBlockFsAccessDenied = makeSerializableErrorCodec(
  'PatchErrorLocalBlockFsAccessDenied',
  FileAccessError.codec,
)
export const PatchErrorLocalBlockUnknown = makeSerializableErrorCodec('PatchErrorLocalBlockUnknown', anything)
export const PatchErrorFileProvision = makeSerializableErrorCodec(
  'PatchErrorFileProvision',
  FileAccessError.codec,
)
export const PatchErrorFileWrite = makeSerializableErrorCodec('PatchErrorFileWrite', FileAccessError.codec)
export const PatchErrorRemoveObsolete = makeSerializableErrorCodec('PatchErrorRemoveObsolete', anything)
export const PatchErrorSecureURLMissing = makeSerializableErrorCodec(
  'PatchErrorSecureURLMissing',
  SecureURLRetrievalErrorCodec,
)
export const PatchErrorUnknown = makeSerializableErrorCodec('PatchErrorUnknown', anything)

export const CommitErrorEnsureFile = makeSerializableErrorCodec(
  'CommitErrorEnsureFile',
  FileAccessError.codec,
)
export const CommitErrorTruncateFile = makeSerializableErrorCodec(
  'CommitErrorTruncateFile',
  FileAccessError.codec,
)
export const CommitErrorRemoveFile = makeSerializableErrorCodec(
  'CommitErrorRemoveFile',
  FileAccessError.codec,
)
export const CommitErrorMoveTempFile = makeSerializableErrorCodec('CommitErrorMoveTempFile', anything)
export const CommitErrorUnknown = makeSerializableErrorCodec('CommitErrorUnknown', noData)

/** No unused temporary file name was found for a block. */
export const InstallInitFileNameGenerationBadLuck = makeSerializableErrorCodec(
  'InstallInitFileNameGenerationBadLuck',
  anything,
)
export const InstallInitUnableToEnsureDir = makeSerializableErrorCodec(
  'InstallInitUnableToEnsureDir',
  FileAccessError.codec,
)
export const InstallInitUnknownError = makeSerializableErrorCodec('InstallInitUnknownError', text)

export const ReconstructionStreamCrashError = makeSerializableErrorCodec(
  'ReconstructionStreamCrashError',
  noData,
)
export const ReconstructionSourceFileError = makeSerializableErrorCodec(
  'ReconstructionSourceFileError',
  FileAccessError.codec,
)
export const ReconstructionDestinationFileError = makeSerializableErrorCodec(
  'ReconstructionDestinationFileError',
  FileAccessError.codec,
)
export const ReconstructionDeleteError = makeSerializableErrorCodec(
  'ReconstructionDeleteError',
  FileAccessError.codec,
)

// The following errors are handled inside the engine and never reach the page.

export const InstallNetworkConnectionError = makeSerializableErrorCodec(
  'InstallNetworkConnectionError',
  anything,
)
export const InstallNetworkNotOkError = makeSerializableErrorCodec(
  'InstallNetworkNotOkError',
  record({ code: number }),
)
export const InstallNetworkUnexpectedPayloadError = makeSerializableErrorCodec(
  'InstallNetworkUnexpectedPayloadError',
  record({ description: text }),
)

/** Errors of the tool that compares files. The install continues and downloads the whole file instead. */
export const BuildInfoDifferErrors = {
  OutputInvalid: makeSerializableErrorCodec('BuildInfoDifferBinding.OutputInvalid', anything),
  Cancelled: makeSerializableErrorCodec('BuildInfoDifferBinding.Cancelled', anything),
  SpawnError: makeSerializableErrorCodec('BuildInfoDifferBinding.SpawnError', anything),
}
export const BuildInfoDifferErrorsCodec = union(
  BuildInfoDifferErrors.OutputInvalid.codec,
  BuildInfoDifferErrors.Cancelled.codec,
  BuildInfoDifferErrors.SpawnError.codec,
)
export type BuildInfoDifferError = TypeOf<typeof BuildInfoDifferErrorsCodec>

export const PatchErrorLocalBlockCodec = union(
  PatchErrorLocalBlockUnknown.codec,
  PatchErrorLocalBlockFsAccessDenied.codec,
)

export const CommitErrorsCodec = union(
  PatchStopInterrupt.codec,
  CommitErrorEnsureFile.codec,
  CommitErrorTruncateFile.codec,
  CommitErrorRemoveFile.codec,
  CommitErrorMoveTempFile.codec,
  CommitErrorUnknown.codec,
)

export const PatchErrorsCodec = union(
  PatchErrorLocalBlockCodec,
  PatchErrorSecureURLMissing.codec,
  PatchErrorFileWrite.codec,
  PatchErrorFileProvision.codec,
  PatchErrorRemoveObsolete.codec,
  CommitErrorsCodec,
  PatchErrorUnknown.codec,
)

export const InstallInitErrorsCodec = union(
  InstallInitFileNameGenerationBadLuck.codec,
  InstallInitUnableToEnsureDir.codec,
  InstallInitUnknownError.codec,
)

export const ReconstructionErrorsCodec = union(
  ReconstructionStreamCrashError.codec,
  ReconstructionSourceFileError.codec,
  ReconstructionDestinationFileError.codec,
  ReconstructionDeleteError.codec,
  PatchStopInterrupt.codec,
)

export const InstallErrorsCodec = union(PatchErrorsCodec, InstallInitErrorsCodec, ReconstructionErrorsCodec)
export type InstallError = TypeOf<typeof InstallErrorsCodec>

/** The progress record contains files or blocks that the data source lacks. */
export class InstallErrorMissingDataSource extends Error {
  override name = 'InstallErrorMissingDataSource'
}

/** Runs a step that returns a result. If the step throws, the error becomes a "PatchErrorUnknown". */
export async function tryRightCatchUnknown<E, A>(
  step: () => Promise<Result<E, A>>,
): Promise<Result<E | TypeOf<typeof PatchErrorUnknown.codec>, A>> {
  try {
    return await step()
  } catch (thrown) {
    return left(PatchErrorUnknown.make(thrown))
  }
}
