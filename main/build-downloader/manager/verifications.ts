import { BuildInfoManifestCodec } from '../../../shared/api/build-info/records.ts'
import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { VerifyRequest } from '../../../shared/installers/download-manager-channels.ts'
import { ControlRule } from '../../../shared/installers/download-rules.ts'
import { ProgressObsoleteFileHelper } from '../../../shared/installers/progress-helpers.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import { downloadLog } from '../log.ts'
import { syncManifest } from '../stores/control-files.ts'
import type { FindFolder } from '../folders/folders.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import type { Checksums } from '../transfer/checksums.ts'
import { removeLeftovers } from '../transfer/transfer.ts'
import { VerificationController, verify } from '../verify/verify.ts'
import type { VerificationResult } from '../verify/verify.ts'
import type { DownloadStates } from './download-states.ts'
import { replaceLostRecord } from './lost-record.ts'
import type { ManagerEvents } from './manager-events.ts'
import type { ManagerLocks } from './manager-locks.ts'

export interface Verifications {
  /** Succeeds as soon as the verification has begun. */
  verify(request: VerifyRequest): Promise<Result<unknown, Control>>
}

interface VerificationsParts {
  locks: Pick<ManagerLocks, 'verifyMap' | 'installationPreparationMap'>
  events: Pick<ManagerEvents, 'verification'>
  states: Pick<DownloadStates, 'makeDownloadStateTree'>
  progressCache: Pick<ProgressCache, 'load' | 'hardSync' | 'lastLoadErrorMap'>
  checksums: Checksums
  findFolder: FindFolder
  clock: Clock
}

export function makeVerifications(parts: VerificationsParts): Verifications {
  const { locks, events, states, progressCache, checksums, findFolder, clock } = parts

  async function check(
    controller: VerificationController,
    control: Control,
    manifest: BuildInfoManifest,
    replacement: ProgressRecord | null,
  ): Promise<void> {
    // If a repair begins during the verification, the findings are outdated and must not be saved.
    let isOutdated = false
    const stopWatching = locks.installationPreparationMap.events.subscribe('locked', ({ id }) => {
      isOutdated ||= id === control.controlId
    })
    const result = await verify({ controller, control, manifest, checksums })
    stopWatching()
    if (result.error) {
      const message = { controlId: control.controlId, error: result.error }
      downloadLog.error('verify', message)
    }
    if (isOutdated) return
    if (result.verified && replacement) return markWhole(control, manifest, replacement)
    if (!result.progress) return
    // If its drive is disconnected, a build seems to have lost all files.
    if ((await findFolder(control.appDirectory)) === 'out of reach') return
    const stored = await progressCache.load(control)
    // Only the old record lists these files, and it is about to be replaced.
    if (stored) await removeLeftovers(control, stored)
    const obsoleteFiles = stored ? ProgressObsoleteFileHelper.remaining(stored) : {}
    await progressCache.hardSync(control, { ...result.progress, obsoleteFiles, verifiedMs: clock.now() })
    await syncManifest(control, manifest)
    logBrokenBuild(result)
  }

  /** For a build that counts as broken only because its previous record was lost. */
  async function markWhole(
    control: Control,
    manifest: BuildInfoManifest,
    replacement: ProgressRecord,
  ): Promise<void> {
    if ((await progressCache.load(control)) !== replacement) return
    await progressCache.hardSync(control, { ...replacement, status: 'installed', verifiedMs: clock.now() })
    await syncManifest(control, manifest)
  }

  return {
    async verify({ controlId, manifest }) {
      if (!BuildInfoManifestCodec.is(manifest)) return left(null)
      const replacement = await replaceLostRecord(parts, controlId, manifest)
      const tree = await states.makeDownloadStateTree(controlId)
      const { control } = tree.own
      if (!control || !ControlRule.canVerify(tree)) return left(null)

      const { verification } = events
      const controller = new VerificationController()
      controller.subscribe('update', (status) => verification.emit('update', { controlId, status }))
      controller.subscribe('finished', (summary) => verification.emit('finished', { controlId, summary }))
      const work = () => check(controller, control, manifest, replacement)
      const working = locks.verifyMap.run(controlId, controller, work)
      return working ? right(control) : left(null)
    },
  }
}

function logBrokenBuild({ brokenFilePaths, expectedActualFileSize }: VerificationResult): void {
  const paths = [...brokenFilePaths].map((filePath) => `"${filePath}"`)
  downloadLog.debug('verify', {
    info: 'brokenBuild',
    brokenFilePathString: `"brokenFilepaths": [${paths.join(', ')}]`,
    expectedActualFileSizeString: `"fileSize": [${[...expectedActualFileSize].join(', ')}]`,
  })
}
