/** Where the downloader keeps its own files. */
import path from 'node:path'

import type { Control } from '../../../shared/installers/control.ts'

export interface DownloaderPaths {
  /** The built-in folder for builds. */
  getDefaultGameInstallationDir(): string
  /** The folder for files about all controls. */
  getDownloadManagerDataDir(): string
  resolveSpeedLimitConfigPath(): string
}

export const DownloadManagerPathsHelper = {
  make: (dataDirs: { getAppDataDir(): string; getUserDataBuildDir(): string }): DownloaderPaths => ({
    getDefaultGameInstallationDir: () => path.resolve(dataDirs.getUserDataBuildDir()),
    getDownloadManagerDataDir: () => path.resolve(dataDirs.getAppDataDir(), 'download-manager'),
    resolveSpeedLimitConfigPath: () => path.resolve(dataDirs.getAppDataDir(), 'config', 'speedLimit'),
  }),
}

export const DB_CONTROL_FILENAME = 'dbcontrol.json'
export const DB_CONTROL_BACKUP_FILENAME = 'dbcontrol.json.bak'

export const resolveControlPath = (paths: DownloaderPaths): string =>
  path.join(paths.getDownloadManagerDataDir(), DB_CONTROL_FILENAME)

export const resolveControlBackupPath = (paths: DownloaderPaths): string =>
  path.join(paths.getDownloadManagerDataDir(), DB_CONTROL_BACKUP_FILENAME)

type ControlFolder = Pick<Control, 'appDirectory' | 'controlId'>

/** The files about one control are beside the game, so that they move with its folder. */
const besideTheGame =
  (extension: string) =>
  ({ appDirectory, controlId }: ControlFolder): string =>
    path.resolve(appDirectory, `${controlId}${extension}`)

export const resolveManifestPath = besideTheGame('.manifest')
export const resolveProgressPath = besideTheGame('.progress')
export const resolveDataSourcePath = besideTheGame('.datasource')
