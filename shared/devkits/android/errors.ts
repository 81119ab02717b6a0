import { anything, union } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'

export const AdbDevicesUnknownError = makeSerializableErrorCodec('AdbDevicesUnknownError', anything)
export const AdbShellUnknownError = makeSerializableErrorCodec('AdbShellUnknownError', anything)

export const AndroidFindApkObbAmbiguous = makeSerializableErrorCodec('AndroidFindApkObbAmbiguous', noData)
export const AndroidFindApkObbMissing = makeSerializableErrorCodec('AndroidFindApkObbMissing', noData)
export const AndroidFindApkObbUnknownError = makeSerializableErrorCodec(
  'AndroidFindApkObbUnknownError',
  anything,
)
export const AndroidFindApkObbErrorsCodec = union(
  AndroidFindApkObbAmbiguous.codec,
  AndroidFindApkObbMissing.codec,
  AndroidFindApkObbUnknownError.codec,
)
export type AndroidFindApkObbError = TypeOf<typeof AndroidFindApkObbErrorsCodec>

/** The data is the reason why adb didn't start, or its exit code and output: `{ code, adbLog }`. */
export const AndroidInstallUnknownError = makeSerializableErrorCodec('AndroidInstallUnknownError', anything)
