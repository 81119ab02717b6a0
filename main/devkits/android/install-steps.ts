import {
  AndroidFindApkObbAmbiguous,
  AndroidFindApkObbMissing,
  AndroidFindApkObbUnknownError,
  AndroidInstallUnknownError,
} from '../../../shared/devkits/android/errors.ts'
import type { AndroidFindApkObbError } from '../../../shared/devkits/android/errors.ts'
import type { AndroidInstallCommand } from '../../../shared/devkits/android/records.ts'
import type { Result } from '../../../shared/core/result.ts'
import { findPackage } from '../installer/find-package.ts'
import type { InstallSteps } from '../installer/install-steps.ts'
import { adbPath } from './android-sdk.ts'

export const findApkObbFilePathsInAppDir = (
  appDirectory: string,
): Promise<Result<AndroidFindApkObbError, string>> =>
  findPackage(appDirectory, {
    extensions: ['.apk', '.obb'],
    filesOnly: true,
    missing: () => AndroidFindApkObbMissing.make(null),
    ambiguous: () => AndroidFindApkObbAmbiguous.make(null),
    unreadable: AndroidFindApkObbUnknownError.make,
  })

export const androidInstallSteps = (sdkDir: string): InstallSteps<AndroidInstallCommand> => ({
  label: 'AndroidInstallationRunner',
  installError: AndroidInstallUnknownError,
  errorLogField: 'adbLog',
  findPackage: ({ appDirectory }) => findApkObbFilePathsInAppDir(appDirectory),
  callTool: ({ command, file }) => ({
    tool: adbPath(sdkDir),
    args: ['-s', command.serialNumber, 'install', file],
    cwd: command.appDirectory,
  }),
})
