import { sleep } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { Retry, withRetry } from '../../../shared/core/retry.ts'
import { FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import type { FileAccessErrorRecord } from '../../../shared/installers/file-access-error.ts'
import { PatchErrorFileProvision, PatchStopInterrupt } from '../../../shared/installers/install-errors.ts'
import { ensureFileForInstall, mustResolveInside } from './bounded-files.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import type { Patch } from './patches.ts'
import { ensureProgressFileTempFile, LAST_ATTEMPT, PAUSE_AFTER_FAILURE_MS } from './staged-files.ts'

/** Creates the files in which staged blocks are put together, once for each file of the build. */
export function makeFileProvisioner(install: InstallProgressController, appDirectory: string) {
  const { params, signal } = install.controller
  const provisioned = new Map<string, Promise<Result<ErrorRecord, boolean>>>()

  async function makeFiles(patch: Patch): Promise<Result<FileAccessErrorRecord, unknown>> {
    try {
      await ensureFileForInstall(mustResolveInside(appDirectory, patch.filePath), appDirectory)
      return await ensureProgressFileTempFile(install, appDirectory, patch)
    } catch (thrown) {
      return left(FileAccessErrorHelper.fromUnknownError(thrown))
    }
  }

  const makeFilesWithRetry = (patch: Patch) =>
    withRetry<Result<ErrorRecord, boolean>>(
      async (attempt) => {
        if (!install.isActive()) return left(PatchStopInterrupt.make(null))
        const made = await makeFiles(patch)
        if (!isLeft(made)) return right(true)
        if (attempt >= LAST_ATTEMPT) return left(PatchErrorFileProvision.make(made.left))
        await sleep(PAUSE_AFTER_FAILURE_MS, params.clock, signal)
        throw Retry
      },
      { clock: params.clock, signal },
    )

  return {
    /** Returns true for the first patch of a file, which creates them. Later patches only wait until that has ended. */
    async provision(patch: Patch): Promise<Result<ErrorRecord, boolean>> {
      const earlier = provisioned.get(patch.filePath)
      if (earlier) return earlier.then(() => right(false))
      const making = makeFilesWithRetry(patch)
      provisioned.set(patch.filePath, making)
      return making
    },
  }
}
