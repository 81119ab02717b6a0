import { BuildInfoManifestCodec } from '../../../shared/api/build-info/records.ts'
import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { VerifyRequest } from '../../../shared/installers/download-manager-channels.ts'
import { ControlRule } from '../../../shared/installers/download-rules.ts'
import { ProgressObsoleteFileHelper } from '../../../shared/installers/progress-helpers.ts'
import { log } from '../log.ts'
import { syncManifest } from '../stores/control-files.ts'
import type { Checksums } from '../transfer/checksums.ts'
import { VerificationController, verify } from '../verify/verify.ts'
import type { VerificationResult } from '../verify/verify.ts'
import { makeDownloadStateTree } from './download-states.ts'
import type { ManagerState } from './manager-state.ts'

export function makeVerifications(state: ManagerState, checksums: Checksums) {
  async function check(
    controller: VerificationController,
    control: Control,
    manifest: BuildInfoManifest,
  ): Promise<void> {
    // A repair may begin meanwhile, and what was found before it says nothing about the build any more.
    let isOutdated = false
    const stopWatching = state.installationPreparationMap.events.subscribe('locked', ({ id }) => {
      isOutdated ||= id === control.controlId
    })
    const result = await verify({ controller, control, manifest, checksums })
    stopWatching()
    if (result.error) {
      const message = { controlId: control.controlId, error: result.error }
      log.error('verify', message)
    }
    if (!result.progress || isOutdated) return
    const stored = await state.progressCache.load(control)
    const obsoleteFiles = stored ? ProgressObsoleteFileHelper.remaining(stored) : {}
    await state.progressCache.hardSync(control, { ...result.progress, obsoleteFiles })
    await syncManifest(control, manifest)
    logBrokenBuild(result)
  }

  return {
    /** Succeeds as soon as the verification has begun. */
    async verify({ controlId, manifest }: VerifyRequest): Promise<Result<unknown, Control>> {
      const tree = await makeDownloadStateTree(state, controlId)
      const { control } = tree.own
      if (!control || !ControlRule.canVerify(tree) || !BuildInfoManifestCodec.is(manifest)) return left(null)

      const { verification } = state.events
      const controller = new VerificationController()
      controller.subscribe('update', (status) => verification.emit('update', { controlId, status }))
      controller.subscribe('finished', (summary) => verification.emit('finished', { controlId, summary }))
      const working = state.verifyMap.run(controlId, controller, () => check(controller, control, manifest))
      return working ? right(control) : left(null)
    },
  }
}

function logBrokenBuild({ brokenFilePaths, expectedActualFileSize }: VerificationResult): void {
  const paths = [...brokenFilePaths].map((filePath) => `"${filePath}"`)
  log.debug('verify', {
    info: 'brokenBuild',
    brokenFilePathString: `"brokenFilepaths": [${paths.join(', ')}]`,
    expectedActualFileSizeString: `"fileSize": [${[...expectedActualFileSize].join(', ')}]`,
  })
}
