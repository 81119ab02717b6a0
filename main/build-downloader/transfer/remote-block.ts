import type { FileHandle } from 'node:fs/promises'

import { sleep } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, isRight, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { PatchErrorSecureURLMissing, PatchStopInterrupt } from '../../../shared/installers/install-errors.ts'
import { setFinalLength } from './file-length.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import type { Patch } from './patches.ts'
import { RemotePatchStreamInfo } from './remote-plan.ts'
import { initiateRemotePatchStream } from './remote-stream.ts'
import type { StreamOutcome } from './remote-stream.ts'
import { stripSecretFromURL } from './secure-urls.ts'
import type { SecureURLManager } from './secure-urls.ts'

/** The block's bytes are on disk. */
export const Written = 'Written'
export type Written = typeof Written

const RETRY_MS = 1000
const ENDING_SIGNS: ReadonlySet<string> = new Set([
  'PatchStopInterrupt',
  'PatchErrorFileWrite',
  'PatchErrorUnknown',
])

interface PatchURL {
  /** Where the request goes: the content store, or the blocks cache in the local network. */
  url: string
  sourceURL: string
  headers: Record<string, string>
}

/** Tries until the block is there: only a stop, the disk or a missing address end it. */
export async function fetchRemoteBlock(
  install: InstallProgressController,
  patch: Patch,
): Promise<Result<ErrorRecord, Written>> {
  const { controller, appDirectory } = install
  const { logger, secureURLManager, params, signal } = controller
  const { blockUuid, filePath, sourceFile } = patch
  let refusalsInARow = 0
  while (install.isActive()) {
    logger.log(['retrieveBlock/Remote', `uuid: ${blockUuid}`])
    const plan = await RemotePatchStreamInfo.determine({ patch, appDirectory })
    if (isLeft(plan)) return plan
    if (plan.right.bytesToFetch <= 0) return right(Written)

    const target = await retrieveURL(install, sourceFile.uuid)
    if (isLeft(target)) return target
    const outcome = await runPass(install, patch, plan.right, target.right)
    logger.log(['retrieveBlock/Remote/End', `uuid: ${blockUuid}`])
    if (isRight(outcome)) return right(Written)

    const failure = outcome.left
    if (codeOf(failure) === 416 && (await endsBefore(install, plan.right, target.right.url)))
      return right(Written)
    const redactedURL = stripSecretFromURL(target.right.url)
    logFailure(install, failure, filePath, redactedURL)
    if (ENDING_SIGNS.has(failure.load.sign)) return left(failure)
    if (isRefusedAddress(failure)) {
      secureURLManager.markOneAsUnauthorized(sourceFile.uuid)
      refusalsInARow += 1
      // A fresh address that is refused as well will not be accepted a moment later.
      if (refusalsInARow > 1) await sleep(RETRY_MS, params.clock, signal)
      continue
    }
    refusalsInARow = 0
    if (failure.load.sign !== 'InstallNetworkUnexpectedPayloadError') {
      await sleep(RETRY_MS, params.clock, signal)
    }
    logger.log(['retrieveBlock/Remote', `URL: ${redactedURL} | filePath: ${filePath} | Retrying...`])
  }
  return left(PatchStopInterrupt.make(null))
}

const codeOf = ({ load }: ErrorRecord): unknown => (load.data as { code?: unknown } | null)?.code

const isRefusedAddress = (failure: ErrorRecord): boolean =>
  failure.load.sign === 'InstallNetworkNotOkError' && (codeOf(failure) === 401 || codeOf(failure) === 403)

/** The store holds nothing from the range's start on. The file's checksum tells whether that is right. */
async function endsBefore(
  { controller }: InstallProgressController,
  { sourceStartOffset }: RemotePatchStreamInfo,
  url: string,
): Promise<boolean> {
  try {
    const { status, headers } = await controller.params.blockFetcher.head(url, { signal: controller.signal })
    const lengthBytes = Number.parseInt(String(headers['content-length'] ?? ''), 10)
    return status >= 200 && status <= 299 && lengthBytes <= sourceStartOffset
  } catch {
    return false
  }
}

function logFailure(
  { controller }: InstallProgressController,
  { load }: ErrorRecord,
  filePath: string,
  url: string,
): void {
  let detail: string
  try {
    detail = JSON.stringify({ ...load, filePath, url }, null, 2)
  } catch {
    detail = 'Error cannot be serialized'
  }
  controller.logger.log(['retrieveBlock/Remote/Error', detail])
}

export const RemotePatchURLCacheControl = { retrieveURL }

async function retrieveURL(
  { controller }: InstallProgressController,
  fileId: string,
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
  const cached = controller.makeLocalBlocksCacheConfigProvider().makeURL(sourceURL)
  return right({ sourceURL, url: cached?.url ?? sourceURL, headers: cached?.headers ?? {} })
}

/** Null for a stop: the session may be waiting for a refresh that takes long. */
function untilAborted(manager: SecureURLManager, fileId: string, signal: AbortSignal) {
  return new Promise<Awaited<ReturnType<SecureURLManager['getOneAsync']>['promise']> | null>(
    (resolve, reject) => {
      const stop = () => resolve(null)
      if (signal.aborted) return stop()
      signal.addEventListener('abort', stop, { once: true })
      manager
        .getOneAsync(fileId)
        .promise.then(resolve, reject)
        .finally(() => signal.removeEventListener('abort', stop))
    },
  )
}

async function runPass(
  install: InstallProgressController,
  patch: Patch,
  plan: RemotePatchStreamInfo,
  { url, sourceURL, headers }: PatchURL,
): Promise<StreamOutcome> {
  const { controller } = install
  const { logger, params, signal } = controller
  const { filePath, progressFile, sourceFile, progressBlock } = patch
  const { reconstructed } = progressBlock
  const { isDelta, truncatedSync } = progressFile
  const [from, to] = [stripSecretFromURL(sourceURL), stripSecretFromURL(url)]
  logger.log(['retrieveBlock/Remote', `SourceURL: ${from}, URL: ${to}, ${filePath}`])
  const facts = { filePath, filesize: sourceFile.filesize, blocksLength: sourceFile.blocks.length }
  logger.log(['retrieveBlock/Remote', JSON.stringify({ ...facts, isDelta, truncatedSync, reconstructed })])

  // Asked for together with the bytes: with many small files, waiting times are what an install is made of.
  const prepareFile = (handle: FileHandle) => setFinalLength(install, patch, { handle, url, signal })
  const isWholeFile = plan.bytesToFetch === sourceFile.filesize
  const outcome = await initiateRemotePatchStream({
    url,
    additionalHTTPHeaders: headers,
    streamInfo: plan,
    abortSignal: signal,
    fetcher: params.blockFetcher,
    clock: params.clock,
    speedRegulator: controller.speedRegulator,
    throttleGroup: isLocalAddress(url) ? null : params.speedLimitState.state.throttleGroup,
    prepareFile: reconstructed && !truncatedSync ? prepareFile : null,
    isHashed: isWholeFile && reconstructed,
    onBytesWrittenIntoDisk: (bytes) => {
      progressBlock.writtenBytes = plan.alreadyWritten + bytes
      install.emit('blockWritten', { filePath, uuid: patch.blockUuid })
    },
  })
  if (isRight(outcome) && outcome.right.digest) install.digests.set(filePath, outcome.right.digest)
  return outcome
}

const DOTTED_DECIMAL = /^((25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)(\.|$)){4}$/

/** The member's limit is about the way to the internet. */
export function isLocalAddress(url: string): boolean {
  const hostname = URL.parse(url)?.hostname ?? ''
  return hostname.startsWith('localhost') || DOTTED_DECIMAL.test(hostname)
}
