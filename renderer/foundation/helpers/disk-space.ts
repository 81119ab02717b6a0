import { DownloadInstallationDirectoriesChannels } from '../../../shared/installers/installation-directories.ts'
import { makeIpcBridgeClientEndpoint } from '../bridge/bridge.ts'
import { fileLogger, toReadableJson } from '../logging/page-logger.ts'

interface Diagnostic {
  outputName: string
  additionalData: string
  withTracert: boolean
}
export type SendDiagnostic = (diagnostic: Diagnostic) => Promise<unknown>

/** A folder on a drive that the system does not list, such as a network share: nothing to look into. */
const EXPECTED_FAILURES = ['NoMatchError', 'EmptySizeError']

/** In bytes. A drive that cannot be read counts as full, or fails where a diagnostic can be sent of it. */
export async function getDriveFreeSpace(dirPath: string, sendDiagnostic?: SendDiagnostic): Promise<number> {
  const getDiskUsage = makeIpcBridgeClientEndpoint(DownloadInstallationDirectoriesChannels.getDiskUsage)
  try {
    return (await getDiskUsage(dirPath)).free
  } catch (error) {
    fileLogger({ scope: '[getDriveFreeSpace]', type: 'error', message: error })
    const isExpected = EXPECTED_FAILURES.some((name) => String(error).includes(name))
    if (isExpected || !sendDiagnostic) return 0
    const diagnostic = {
      outputName: 'getDriveFreeSpaceError',
      additionalData: toReadableJson(error),
      withTracert: false,
    }
    sendDiagnostic(diagnostic).catch(() => {})
    throw error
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
}): Promise<{ isSufficient: boolean; freeSpace: number }> {
  const freeSpace = await getDriveFreeSpace(dirPath, sendDiagnostic)
  return { isSufficient: freeSpace > appSize, freeSpace }
}
