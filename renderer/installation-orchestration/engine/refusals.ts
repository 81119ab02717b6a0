/** Explains why a build cannot be installed. */
import { FileAccessError, FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import type { PosixErrorCode } from '../../../shared/installers/file-access-error.ts'
import { InstallErrorsCodec } from '../../../shared/installers/install-errors.ts'
import {
  DMDriveAway,
  DMFolderRefused,
  DMInstallManifestInvalid,
} from '../../../shared/installers/store-errors.ts'
import { ExtendedFetchErrorsCodec } from '../../../shared/request/failures.ts'
import { describeFailure } from '../../foundation/overlay/overlay.ts'

const OF_FILES: Partial<Record<PosixErrorCode, string>> = {
  ENOSPC: 'There is no space left on the drive',
  EACCES: 'The folder cannot be written to',
  EPERM: 'The folder cannot be written to',
}

/** Checked by the engine, since the installers would only report that all files are missing. */
export const DRIVE_IS_AWAY = 'Its drive is not connected'

/** Returns the reason in words for the member, or null if it is unknown. */
export function describeRefusal(failure: unknown): string | null {
  if (failure === DRIVE_IS_AWAY || DMDriveAway.codec.is(failure)) return DRIVE_IS_AWAY
  if (ExtendedFetchErrorsCodec.is(failure)) return describeFailure(failure)
  if (DMFolderRefused.codec.is(failure)) return 'Another build uses its folder'
  if (DMInstallManifestInvalid.codec.is(failure)) return 'Its list of files cannot be read'
  if (!InstallErrorsCodec.is(failure)) return null
  const { data } = failure.load
  if (FileAccessError.codec.is(data)) return OF_FILES[FileAccessErrorHelper.getPosixErrno(data)!] ?? null
  return typeof data === 'string' ? data : null
}
