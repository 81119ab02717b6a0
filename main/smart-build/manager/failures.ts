/** Turns failures of the maker's tool into errors for the member, and logs them. */
import { SMARTBUILD_ERROR_CODE } from '../../../shared/installers/disk-check.ts'
import type { CheckAvailableDiskSpace } from '../../../shared/installers/disk-check.ts'
import type { SmartBuildError } from '../../../shared/installers/smart-build-channels.ts'
import { smartBuildLog } from '../log.ts'
import { ToolExit } from '../tool/exit-codes.ts'
import { hideSecrets } from '../tool/tool.ts'
import type { CollectedOutput, ExitCode } from '../tool/tool.ts'

/**
 * The hub's own codes, in addition to the tool's exit codes. This one means that another build uses the folder, or
 * that its path is invalid.
 */
const FOLDER_REFUSED = 102
const BUILD_IS_AWAY = 103
const CACHE_IS_AWAY = 104
const TOOL_HANGS = 105
const ENDED_BY_SIGNAL = 106

export const noSpace = (
  job: SmartBuildError['job'],
  availableDiskSpace?: CheckAvailableDiskSpace[],
): SmartBuildError => ({
  job,
  code: String(SMARTBUILD_ERROR_CODE.HUB_INSUFFICIENT_DISK),
  text: 'Insufficient space',
  ...(availableDiskSpace && { availableDiskSpace }),
})

export const toolError = (job: SmartBuildError['job'], code: ExitCode): SmartBuildError => ({
  job,
  code: String(code ?? ENDED_BY_SIGNAL),
  text:
    job === 'Staging' && code === ToolExit.PATH_TOO_LONG ? 'Error, pathname exceed 260 char' : 'Error CLI',
})

export const toolHangs = (job: SmartBuildError['job']): SmartBuildError => toolError(job, TOOL_HANGS)
export const folderRefused = (job: SmartBuildError['job'] = 'Download'): SmartBuildError =>
  toolError(job, FOLDER_REFUSED)

export const buildIsAway = (job: SmartBuildError['job']): SmartBuildError => toolError(job, BUILD_IS_AWAY)
export const cacheIsAway = (job: SmartBuildError['job']): SmartBuildError => toolError(job, CACHE_IS_AWAY)

export function logFailure(step: string, output: CollectedOutput, token: string): void {
  smartBuildLog.error(step, ['Error CLI', hideSecrets(output.text(), [token])])
}
