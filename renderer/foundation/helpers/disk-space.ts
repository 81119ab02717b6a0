import { DownloadInstallationDirectoriesChannels } from '../../../shared/installers/installation-directories.ts'
import type { CheckAvailableDiskSpace } from '../../../shared/installers/disk-check.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { makeIpcBridgeClientEndpoint } from '../bridge/bridge.ts'
import { fileLogger, toReadableJson } from '../logging/page-logger.ts'
import { smartBuildManagerProxy } from '../proxies/proxies.ts'

interface Diagnostic {
  outputName: string
  additionalData: string
  withTracert: boolean
}
export type SendDiagnostic = (diagnostic: Diagnostic) => Promise<unknown>

/**
 * Expected for a folder on a drive that the system does not list, such as a network share. Not reported as an error.
 */
const EXPECTED_FAILURES = ['NoMatchError', 'EmptySizeError']

/** In bytes. Null when the free space is unknown, which must not count as a full drive. */
export async function getDriveFreeSpace(
  dirPath: string,
  sendDiagnostic?: SendDiagnostic,
): Promise<number | null> {
  const getDiskUsage = makeIpcBridgeClientEndpoint(DownloadInstallationDirectoriesChannels.getDiskUsage)
  try {
    return (await getDiskUsage(dirPath)).free
  } catch (error) {
    fileLogger({ scope: '[getDriveFreeSpace]', type: 'error', message: error })
    const isExpected = EXPECTED_FAILURES.some((name) => String(error).includes(name))
    if (!isExpected) {
      const additionalData = toReadableJson(error)
      const diagnostic = { outputName: 'getDriveFreeSpaceError', additionalData, withTracert: false }
      sendDiagnostic?.(diagnostic).catch(() => {})
    }
    return null
  }
}

export async function isSufficientDiskSpace({
  dirPath,
  appSize,
  sendDiagnostic,
}: {
  dirPath: string
  /** In bytes. */
  appSize: number
  sendDiagnostic?: SendDiagnostic
}): Promise<{ isSufficient: boolean; freeSpace: number | null }> {
  const freeSpace = await getDriveFreeSpace(dirPath, sendDiagnostic)
  return { isSufficient: freeSpace === null || freeSpace > appSize, freeSpace }
}

/** The name by which members know the folder's drive: "D:", the volume's name on macOS, or "/". */
export function nameDrive(folder: string): string {
  const [letter, ...path] = folder.split(':')
  if (path.length > 0) return `${letter}:`
  return /^\/Volumes\/([^/]+)/.exec(folder)?.[1] ?? '/'
}

interface BuildToPlace {
  buildId: string
  gameId: string
  isSmartBuild: boolean
  /** In bytes. */
  buildSize: number
  installationDir: string
  sendDiagnostic?: SendDiagnostic
}

/** Returns one entry for each drive that the build needs. Fails when the maker's tool cannot determine the space. */
export async function checkAvailableDiskSpace(
  build: BuildToPlace,
): Promise<Result<string, CheckAvailableDiskSpace[]>> {
  return build.isSmartBuild ? askTool(build) : right([await askDrive(build)])
}

async function askTool({ buildId, gameId, buildSize, installationDir }: BuildToPlace) {
  const found = await smartBuildManagerProxy.checkIsAvailableDiskSpace({
    stagingPath: installationDir,
    selectedBuildId: buildId,
    selectedGameId: gameId,
    buildSize,
  })
  if (isLeft(found) || found.right.some(({ isGetDownloadInfoError }) => isGetDownloadInfoError)) {
    const message = {
      availableDiskSpace: isLeft(found) ? found.left : found.right,
      stagingPath: installationDir,
    }
    fileLogger({ scope: '[checkIsAvailableDiskSpace]', type: 'error', message })
  }
  return found
}

async function askDrive({ buildSize, installationDir, sendDiagnostic }: BuildToPlace) {
  const asked = { dirPath: installationDir, appSize: buildSize, ...(sendDiagnostic && { sendDiagnostic }) }
  const { isSufficient, freeSpace } = await isSufficientDiskSpace(asked)
  return {
    driveLetter: nameDrive(installationDir),
    usage: 'stage',
    requiredSpace: buildSize,
    isInsufficient: !isSufficient,
    availableSpace: freeSpace ?? 0,
    ...(freeSpace === null && { isGetAvailableDiskError: true }),
  } as const
}
