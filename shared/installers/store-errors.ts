/** Errors of the installers' own files, and of requests to install, update or remove a build. */
import { anything, nameOf, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../core/errors.ts'
import { Enum } from '../core/enum.ts'

/** The download manager could not start. */
export const DMInitError = makeSerializableErrorCodec('DMInitError', anything)

/** The manifest in an install or update request is invalid. */
export const DMInstallManifestInvalid = makeSerializableErrorCodec('DMInstallManifestInvalid', noData)
export const makeDMInstallManifestInvalid = () => DMInstallManifestInvalid.make(null)

/** The folder can't be used, for example because another build is in it. */
export const DMFolderRefused = makeSerializableErrorCodec('DMFolderRefused', record({ folder: text }))
export const makeDMFolderRefused = (folder: string) => DMFolderRefused.make({ folder })

/** The drive of the folder is not connected. */
export const DMDriveAway = makeSerializableErrorCodec('DMDriveAway', record({ folder: text }))
export const makeDMDriveAway = (folder: string) => DMDriveAway.make({ folder })

export const DiffCacheInvalid = makeSerializableErrorCodec('DiffCacheInvalid', noData)
export const makeDiffCacheInvalid = () => DiffCacheInvalid.make(null)

export const DMSyncErrorTypes = Enum('notFile', 'cannotWriteFile')
export const DMSyncError = makeSerializableErrorCodec('DMSyncError', nameOf(DMSyncErrorTypes))
export type DMSyncErrorRecord = TypeOf<typeof DMSyncError.codec>
export const makeDMSyncError = DMSyncError.make

export const DMLoadErrorTypes = Enum('cannotReadFile', 'decodeError', 'formatError', 'emptyFile', 'unknown')
export const DMLoadError = makeSerializableErrorCodec('DMLoadError', nameOf(DMLoadErrorTypes))
export type DMLoadErrorRecord = TypeOf<typeof DMLoadError.codec>
export const makeDMLoadError = DMLoadError.make
