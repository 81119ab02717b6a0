import path from 'node:path'

import type { AppVars } from '../../../../shared/frame/app-vars.ts'
import type { Shell } from '../../../shell/shell.ts'

/** Where the installer framework has installed this hub. Each version has its own folder. */
export interface InstalledPlaces {
  versionDir: string
  installationDir: string
  /** The framework's own program, which manages shortcuts. */
  updateTool: string
  exeName: string
  userDataDir: string
  /** Electron creates this shortcut at the first notification, in addition to that of the installer. */
  electronShortcut: string
  /** This file and the next one are kept after an uninstall. */
  logFile: string
  removalScript: string
}

export function findInstalledPlaces({ paths }: Shell, { vars }: AppVars): InstalledPlaces {
  const versionDir = path.dirname(paths.exe)
  const installationDir = path.dirname(versionDir)
  const logDir = path.join(path.dirname(installationDir), 'KelvoHubTemp')
  const roamingDir = path.dirname(paths.defaultUserData)
  const startMenu = path.join(roamingDir, 'Microsoft', 'Windows', 'Start Menu', 'Programs')
  return {
    versionDir,
    installationDir,
    updateTool: path.join(installationDir, 'Update.exe'),
    exeName: path.basename(paths.exe),
    userDataDir: path.join(roamingDir, vars.PRODUCT_NAME),
    electronShortcut: path.join(startMenu, `${vars.PRODUCT_NAME}.lnk`),
    logFile: path.join(logDir, `${vars.APP_ID}-install.log`),
    removalScript: path.join(logDir, `${vars.APP_ID}-remove-data.bat`),
  }
}
