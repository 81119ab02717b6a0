import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { PatchErrorSecureURLMissing, PatchStopInterrupt } from '../../../shared/installers/install-errors.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import type { Patch } from './patches.ts'
import type { SecureURLManager, SecureURLOutcome } from './secure-urls.ts'

export interface PatchURL {
  /** Where the request goes: the content store, or the blocks cache in the local network. */
  url: string
  sourceURL: string
  headers: Record<string, string>
}

export async function retrieveURL(
  { controller, fetchedAgain }: InstallProgressController,
  { filePath, sourceFile: { uuid: fileId } }: Patch,
): Promise<Result<ErrorRecord, PatchURL>> {
  const { logger, secureURLManager, signal } = controller
  const log = (state: string) => logger.log(['retrieveBlock/Remote/GetSecureURL', `${fileId} - ${state}`])
  log('start')
  const outcome = await untilAborted(secureURLManager, fileId, signal)
  if (outcome === null) return left(PatchStopInterrupt.make(null))
  if (isLeft(outcome)) {
    log(`end/failed - ${outcome.left.load.sign}`)
    return left(
      signal.aborted ? PatchStopInterrupt.make(null) : PatchErrorSecureURLMissing.make(outcome.left),
    )
  }
  log('end/success')
  const sourceURL = outcome.right.url
  // If a file came with wrong bytes, the cache may have stored them, so it is not used again.
  const cached = fetchedAgain.has(filePath)
    ? null
    : controller.makeLocalBlocksCacheConfigProvider().makeURL(sourceURL)
  return right({ sourceURL, url: cached?.url ?? sourceURL, headers: cached?.headers ?? {} })
}

/** Null as soon as the install stops. The request may take long, for example while the session is refreshed. */
function untilAborted(
  manager: SecureURLManager,
  fileId: string,
  signal: AbortSignal,
): Promise<SecureURLOutcome | null> {
  return new Promise((resolve, reject) => {
    const stop = () => resolve(null)
    if (signal.aborted) return stop()
    signal.addEventListener('abort', stop, { once: true })
    manager
      .getOneAsync(fileId)
      .promise.then(resolve, reject)
      .finally(() => signal.removeEventListener('abort', stop))
  })
}
