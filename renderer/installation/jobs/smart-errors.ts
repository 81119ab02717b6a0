/** Handles errors of the maker's tool. */
import { parentOf } from '../../installation-orchestration/installation-orchestration.ts'
import type { BuildComplete } from '../../../shared/api/builds/records.ts'
import { rightOrNull } from '../../../shared/core/result.ts'
import { SMARTBUILD_ERROR_CODE } from '../../../shared/installers/disk-check.ts'
import type { SmartBuildError } from '../../../shared/installers/smart-build-channels.ts'
import { t } from '../../texts/texts.ts'
import { buildLabel } from '../face/describe-card.ts'
import type { CardJob, CardTools } from './card-jobs.ts'
import { orderOf } from './orders.ts'

const PATH_TOO_LONG = '5'
const DISK_FULL = String(SMARTBUILD_ERROR_CODE.HUB_INSUFFICIENT_DISK)

const SESSION_REFUSED = String(SMARTBUILD_ERROR_CODE.CLI_UNAUTHORIZATION_SESSION)

/** Explains the tool's exit codes, where their meaning is known. */
const REASONS: { [code: string]: string | undefined } = {
  '-1': 'The smart build tool could not be started.',
  102: 'Its folder cannot be used, or contains another build.',
  103: 'Its drive is not connected.',
  104: 'The drive of the local cache is not connected.',
  105: 'The smart build tool has stopped responding.',
  106: 'The smart build tool has stopped unexpectedly.',
  [DISK_FULL]: 'There is not enough space on the disk.',
}
/** Errors that support cannot help with, so no diagnostics are sent. */
const FOR_THE_MEMBER: ReadonlySet<string> = new Set([PATH_TOO_LONG, DISK_FULL, '103', '104'])

/** Staging is the second half of a download. */
const ATTEMPTS: Record<SmartBuildError['job'], string> = {
  Download: 'download',
  Staging: 'download',
  Verify: 'verify',
  Repair: 'repair',
}

function describeFailure({ job, code }: SmartBuildError, build: BuildComplete | undefined): string {
  if (code === PATH_TOO_LONG) {
    return 'Path for installation is too long! Please enable win32 longpath or short the installation path'
  }
  const failure = ['Failed to', ATTEMPTS[job], ...(build ? [buildLabel(build)] : [])].join(' ')
  const reason = REASONS[code]
  return reason ? `${failure}. ${reason}` : failure
}

/** Errors that were already shown: two cards with the same build get the same error. */
const told = new WeakSet<SmartBuildError>()

export async function tellSmartError(
  { notify, engine }: Pick<CardTools, 'notify' | 'engine'>,
  error: SmartBuildError,
  build: BuildComplete | undefined,
): Promise<void> {
  // A long download may outlast its session. It continues with a new one, so this is not shown as an error.
  if (error.job === 'Download' && error.code === SESSION_REFUSED) return
  if (told.has(error)) return
  told.add(error)
  notify.warn(describeFailure(error, build))
  if (FOR_THE_MEMBER.has(error.code)) return
  await engine.actionApis.sendDiagnostic({
    outputName: `sb-${error.job}-error`,
    additionalData: `[${error.code}] - ${error.text}`,
    withSmartBuildLog: true,
  })
}

export const reactToSmartError = (
  error: SmartBuildError,
  which: 'current' | 'destination' = 'current',
): CardJob => ({
  run: async (tools) =>
    error.code === DISK_FULL
      ? stopForLackOfSpace(tools, error)
      : tellSmartError(tools, error, tools.known.installation[which]?.build),
})

/** Used by the job that has started the download, since its card may not be rendered yet or any more. */
export const reactToEarlyError = (error: SmartBuildError): CardJob => ({
  // A full disk is left to the card, which can find out how much space is missing once it knows the build.
  run: async (tools) =>
    error.code === DISK_FULL ? undefined : reactToSmartError(error, 'destination').run(tools),
})

/** The tool reports the missing space only if the download has not started. */
async function findDrives({ known, engine }: CardTools, { availableDiskSpace }: SmartBuildError) {
  const { current } = known.installation
  const order = orderOf(known.installation)
  if (availableDiskSpace || !order || !current) return availableDiskSpace ?? []
  return rightOrNull(await engine.actionApis.checkRoom(order, parentOf(current.folder))) ?? []
}

/** Cancels the download and locks the track until the member has made space. */
async function stopForLackOfSpace(tools: CardTools, error: SmartBuildError): Promise<void> {
  const { known, engine, storage } = tools
  const { track, controlReference, before } = known.installation
  // Measured before the download is removed, since the drive may have space again afterwards.
  const availableDiskSpace = await findDrives(tools, error)
  if (track) {
    const isDownload = before === null
    void storage.setState((locked) => ({ ...locked, [track.id]: { availableDiskSpace, isDownload } }))
  } else {
    tools.notify.warn(t('InsufficientDiskStorage.info.download'))
  }
  if (controlReference) await engine.actionApis.addCancelJob({ controlReference })
}
