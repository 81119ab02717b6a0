/** File system errors, reduced to the codes that a member can do something about. */
import { oneOf, optional, record } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { makeSerializableErrorCodec } from '../core/errors.ts'

export const PosixErrorCodesCodec = oneOf('ENOSPC', 'EACCES', 'EPERM', 'ENOENT', 'EISDIR', 'EMFILE')
export type PosixErrorCode = TypeOf<typeof PosixErrorCodesCodec>

export const MaybePosixErrorCodesWrapper = record(
  { code: optional(PosixErrorCodesCodec) },
  'MaybePosixErrorCodesWrapper',
)

export const FileAccessError = makeSerializableErrorCodec('FileAccessError', MaybePosixErrorCodesWrapper)
export type FileAccessErrorRecord = TypeOf<typeof FileAccessError.codec>

export function getPosixErrnoFromAny(value: unknown): PosixErrorCode | undefined {
  const code: unknown = (value as { code?: unknown } | null | undefined)?.code
  return PosixErrorCodesCodec.is(code) ? code : undefined
}

/** Drops unknown codes and all details of the error, because the page rejects records with other codes. */
function fromUnknownError(failure: unknown): FileAccessErrorRecord {
  const code = isShareFull(failure) ? 'ENOSPC' : getPosixErrnoFromAny(failure)
  return FileAccessError.make(code ? { code } : {})
}

/** The member's disk quota is used up. For the member this is the same as a full disk. */
const isShareFull = (failure: unknown): boolean =>
  (failure as { code?: unknown } | null | undefined)?.code === 'EDQUOT'

export const FileAccessErrorHelper = {
  fromUnknownError,
  getPosixErrno: (error: FileAccessErrorRecord): PosixErrorCode | undefined => error.load.data.code,
}
