/** The Android SDK that the member has chosen. */
import { stat } from 'node:fs/promises'
import path from 'node:path'

import type { AndroidSDKCheckError } from '../../../shared/devkits/android/records.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'

/** adb has this name on every system. */
export const adbPath = (sdkDir: string): string => path.join(sdkDir, 'platform-tools', 'adb.exe')

const look = (place: string) => stat(place).catch(() => null)

async function validateAdbEnv(sdkDir: string): Promise<AndroidSDKCheckError> {
  const [folder, adb] = await Promise.all([look(sdkDir), look(adbPath(sdkDir))])
  return { androidSDK: folder !== null, adb: adb?.isFile() ?? false, addAndroidSDKDir: null }
}

const NO_SDK: AndroidSDKCheckError = { androidSDK: false, adb: false, addAndroidSDKDir: null }

/** Returns the folder if it is usable. */
export async function checkSDK(sdkDir: string): Promise<Result<AndroidSDKCheckError, string>> {
  if (sdkDir === '') return left(NO_SDK)
  const found = await validateAdbEnv(sdkDir)
  return found.androidSDK && found.adb ? right(sdkDir) : left(found)
}
