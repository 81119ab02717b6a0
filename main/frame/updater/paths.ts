import path from 'node:path'

import type { DataDirPaths } from '../data-folders/data-dir-paths.ts'

export interface SelfUpdaterPaths {
  folder: string
  /** The manifest of the last check. */
  latestManifest: string
  installer: string
  silentInstallScript: string
  lastAttempt: string
}

export const SelfUpdaterPathsHelper = {
  make(dirs: Pick<DataDirPaths, 'getUserDataStorageDir'>): SelfUpdaterPaths {
    const folder = path.join(dirs.getUserDataStorageDir(), 'selfUpdaterBin')
    return {
      folder,
      latestManifest: path.join(folder, 'latest.json'),
      installer: path.join(folder, 'installer.exe'),
      silentInstallScript: path.join(folder, 'silent-update.bat'),
      lastAttempt: path.join(folder, 'last-attempt'),
    }
  },
}
