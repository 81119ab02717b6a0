/** The paths of the helper programs that the hub ships in its "libs" folder. */
import path from 'node:path'

import { left, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { canUploadPlainBuilds } from '../../shared/frame/platforms.ts'
import type { NodePlatform } from '../../shared/frame/platforms.ts'

export interface LibsDirPath {
  getLibsDirPath(): string
  platform: NodePlatform
  arch: string
}

interface Application {
  appDir: string
  platform: NodePlatform
  arch: string
  /** `LIBS_DIR` names a folder with stand-ins, for development and tests. */
  buildVars?: Record<string, string>
}

/**
 * An installed hub is packed into an archive. Its programs are beside the archive, since the system cannot start any
 * that are inside.
 */
const findLibs = (appDir: string): string =>
  path.join(path.extname(appDir) === '.asar' ? path.dirname(appDir) : appDir, 'libs')

export const LibsDirPathHelper = {
  createDefault: (application: Application): LibsDirPath => ({
    getLibsDirPath: () => application.buildVars?.['LIBS_DIR'] ?? findLibs(application.appDir),
    platform: application.platform,
    arch: application.arch,
  }),
}

export function getIosCLIPath(libs: LibsDirPath) {
  const tool = (name: string) => path.join(libs.getLibsDirPath(), 'iOS-cli', name)
  return {
    idevicepair: tool('idevicepair'),
    ideviceId: tool('idevice_id'),
    ideviceName: tool('idevicename'),
    ideviceInstaller: tool('ideviceinstaller'),
  }
}

/** The maker's tool for smart builds. Systems without a version of their own get the Windows path. */
export function getNimbrelCLIExeLibDirPath(libs: LibsDirPath): string {
  return libs.platform === 'darwin'
    ? path.join(libs.getLibsDirPath(), 'nimbrel-cli-mac', 'NimbrelCLI')
    : path.join(libs.getLibsDirPath(), 'nimbrel-cli', 'NimbrelCLI.exe')
}

/** The maker's tool for uploads of plain builds, or null on systems where it cannot do that. */
export const getExePath = (libs: LibsDirPath): Result<null, string> =>
  canUploadPlainBuilds(libs) ? right(getNimbrelCLIExeLibDirPath(libs)) : left(null)
