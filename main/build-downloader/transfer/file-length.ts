/** Sets the final length of a file that is written in place, once and before its first byte. */
import type { FileHandle } from 'node:fs/promises'

import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { PatchErrorFileWrite } from '../../../shared/installers/install-errors.ts'
import { FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import type { Patch } from './patches.ts'
import { stripSecretFromURL } from './secure-urls.ts'

/** Blocks of one file that start at the same time share a single call. Null on success. */
export async function setFinalLength(
  install: InstallProgressController,
  patch: Patch,
  { handle, url, signal }: { handle: FileHandle; url: string; signal: AbortSignal },
): Promise<ErrorRecord | null> {
  const { filePath, progressFile } = patch
  const { lengthsBeingSet } = install
  const running = lengthsBeingSet.get(filePath)
  if (running) return running
  const { logger } = install.controller
  const setting = (async () => {
    logger.log(['retrieveBlock/Remote', `truncating ${JSON.stringify({ filePath })}`])
    await noteStoredLength(install, patch, url, signal)
    if (signal.aborted) return null
    try {
      await handle.truncate(patch.sourceFile.filesize)
      progressFile.truncatedSync = true
      return null
    } catch (thrown) {
      return PatchErrorFileWrite.make(FileAccessErrorHelper.fromUnknownError(thrown))
    }
  })()
  lengthsBeingSet.set(filePath, setting)
  return setting.finally(() => lengthsBeingSet.delete(filePath))
}

/**
 * Only logs the length that the store reports, for debugging. It must not be used: a cache, or a sign-in page in the
 * store's place, may report a length that would cut off existing bytes or that no disk can hold.
 */
async function noteStoredLength(
  { controller }: InstallProgressController,
  { filePath, sourceFile: { filesize } }: Patch,
  url: string,
  signal: AbortSignal,
): Promise<void> {
  const { clock, blockFetcher } = controller.params
  const log = (detail: string) =>
    controller.logger.log([
      'retrieveBlock/Remote',
      `URL: ${stripSecretFromURL(url)} | filePath: ${filePath} | ${detail}`,
    ])
  const start = clock.now()
  try {
    const { headers } = await blockFetcher.head(url, { signal })
    const totalSize = String(headers['content-length'] ?? '')
    log(`totalSize: ${totalSize} | filesize: ${filesize} | duration: ${clock.now() - start}`)
  } catch (thrown) {
    log(`HEAD request failed, using backup filesize: ${filesize} | Error: ${(thrown as Error).message}`)
  }
}
