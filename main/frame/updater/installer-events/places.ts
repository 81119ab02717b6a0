import path from 'node:path'

import type { AppVars } from '../../../../shared/frame/app-vars.ts'
import type { Shell } from '../../../shell/shell.ts'

/** Where the installer framework has put this hub. Each version lies in a folder of its own. */
export interface InstalledPlaces {
  versionDir: string
  installationDir: string
  /** The framework's own program, which looks after shortcuts. */
  updateTool: string
  exeName: string
  userDataDir: string
  /** Electron makes one of its own with the first notification, beside that of the installer. */
  electronShortcut: string
  /** These outlive an uninstall. */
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
