/*
 * Turns a plan of missing bytes into one stream request, with the speed limit, file preparation
 * and hashing that suit the block. While the stream runs, its progress goes into the block's
 * record, which planning reads again before a retry of an in-place block. The outcome is returned
 * unchanged, so retrying is left to the caller.
 */
import type { FileHandle } from 'node:fs/promises'

import { isRight } from '../../../shared/core/result.ts'
import { setFinalLength } from './file-length.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import type { PatchURL } from './patch-url.ts'
import type { Patch } from './patches.ts'
import type { RemotePatchStreamInfo } from './remote-plan.ts'
import { initiateRemotePatchStream } from './remote-stream.ts'
import type { StreamOutcome } from './remote-stream.ts'
import { stripSecretFromURL } from './secure-urls.ts'

/** Sends one request for everything that is still missing of a block. */
export async function runPass(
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

  // Runs at the same time as the request for the bytes. An install of many small files consists mostly of waiting
  // times.
  const prepareFile = (handle: FileHandle) => setFinalLength(install, patch, { handle, url, signal })
  // A digest is only useful if this one request covers the file from its first byte. If 300 of
  // 1000 bytes are already there, the request brings 700, and their hash would not be that of the
  // file.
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
      // The stream counts from the start of this request, so the earlier bytes are added: 300 plus
      // 50 gives 350. When it reports 0 to drop its bytes, the count falls back to 300.
      progressBlock.writtenBytes = plan.alreadyWritten + bytes
      install.emit('blockWritten', { filePath, uuid: patch.blockUuid })
    },
  })
  if (isRight(outcome) && outcome.right.digest) install.digests.set(filePath, outcome.right.digest)
  return outcome
}

const DOTTED_DECIMAL = /^((25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)(\.|$)){4}$/

/** The member's speed limit is meant for the internet connection. Every IPv4 address counts as local. */
export function isLocalAddress(url: string): boolean {
  // An IPv6 address keeps its brackets in the hostname and matches neither test, so the speed
  // limit applies to it.
  const hostname = URL.parse(url)?.hostname ?? ''
  return hostname.startsWith('localhost') || DOTTED_DECIMAL.test(hostname)
}
