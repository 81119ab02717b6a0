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
  /** These outlive an uninstall. */
  logFile: string
  removalScript: string
}

export function findInstalledPlaces({ paths }: Shell, { vars }: AppVars): InstalledPlaces {
  const versionDir = path.dirname(paths.exe)
  const installationDir = path.dirname(versionDir)
  const logDir = path.join(path.dirname(installationDir), 'KelvoHubTemp')
  return {
    versionDir,
    installationDir,
    updateTool: path.join(installationDir, 'Update.exe'),
    exeName: path.basename(paths.exe),
    userDataDir: path.join(path.dirname(paths.defaultUserData), vars.PRODUCT_NAME),
    logFile: path.join(logDir, `${vars.APP_ID}-install.log`),
    removalScript: path.join(logDir, `${vars.APP_ID}-remove-data.bat`),
  }
}
