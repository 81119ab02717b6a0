/** A file that is written in place gets its final length once, before the first byte. */
import type { FileHandle } from 'node:fs/promises'

import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { PatchErrorFileWrite } from '../../../shared/installers/install-errors.ts'
import { FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import type { Patch } from './patches.ts'
import { stripSecretFromURL } from './secure-urls.ts'

/** Blocks of one file that start together share the work. Null when the length is set. */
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
    const lengthBytes = await askLength(install, patch, url, signal)
    if (signal.aborted) return null
    try {
      await handle.truncate(lengthBytes)
      progressFile.truncatedSync = true
      return null
    } catch (thrown) {
      return PatchErrorFileWrite.make(FileAccessErrorHelper.fromUnknownError(thrown))
    }
  })()
  lengthsBeingSet.set(filePath, setting)
  return setting.finally(() => lengthsBeingSet.delete(filePath))
}

/** What the content store says, or the manifest's size when it does not say anything. */
async function askLength(
  { controller }: InstallProgressController,
  { filePath, sourceFile: { filesize } }: Patch,
  url: string,
  signal: AbortSignal,
): Promise<number> {
  const { clock, blockFetcher } = controller.params
  const log = (detail: string) =>
    controller.logger.log([
      'retrieveBlock/Remote',
      `URL: ${stripSecretFromURL(url)} | filePath: ${filePath} | ${detail}`,
    ])
  const start = clock.now()
  try {
    const { status, headers } = await blockFetcher.head(url, { signal })
    const totalSize = Number.parseInt(String(headers['content-length'] ?? ''), 10)
    // The length of an error page says nothing about the file.
    if (status < 200 || status > 299 || Number.isNaN(totalSize)) return filesize
    log(`totalSize: ${totalSize} | filesize: ${filesize} | duration: ${clock.now() - start}`)
    // A shorter one is that of some other page, and would cut off what is already there.
    return Math.max(totalSize, filesize)
  } catch (thrown) {
    log(`HEAD request failed, using backup filesize: ${filesize} | Error: ${(thrown as Error).message}`)
    return filesize
  }
}
