/** What a card does when the maker's tool has given up on its build. */
import { SMARTBUILD_ERROR_CODE } from '../../../shared/installers/disk-check.ts'
import type { SmartBuildError } from '../../../shared/installers/smart-build-channels.ts'
import type { CardJob, CardTools } from './card-jobs.ts'

const PATH_TOO_LONG = '5'
const DISK_FULL = String(SMARTBUILD_ERROR_CODE.HUB_INSUFFICIENT_DISK)

/** Two cards with one build hear of one error, and the member is told once. */
const told = new WeakSet<SmartBuildError>()

export const reactToSmartError = (error: SmartBuildError): CardJob => ({
  async run(tools) {
    if (error.code === DISK_FULL) return stopForLackOfSpace(tools, error)
    if (told.has(error)) return
    told.add(error)
    if (error.code === PATH_TOO_LONG) {
      return tools.notify.warn(
        'Path for installation is too long! Please enable win32 longpath or short the installation path',
      )
    }
    tools.notify.warn('Failed to download')
    await tools.engine.actionApis.sendDiagnostic({
      outputName: `sb-${error.job}-error`,
      additionalData: `[${error.code}] - ${error.text}`,
      withSmartBuildLog: true,
    })
  },
})

/** The download goes, and its track stays locked until the member has made room. */
async function stopForLackOfSpace(tools: CardTools, { availableDiskSpace }: SmartBuildError): Promise<void> {
  const { known, engine, storage } = tools
  const { track, controlReference, before } = known.installation
  if (track && availableDiskSpace) {
    const isDownload = before === null
    void storage.setState((locked) => ({ ...locked, [track.id]: { availableDiskSpace, isDownload } }))
  }
  if (controlReference) await engine.actionApis.addCancelJob({ controlReference })
}
