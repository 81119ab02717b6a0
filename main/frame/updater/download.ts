/** Downloads an installer into a file, and gives up when no more data arrives. */
import { createWriteStream } from 'node:fs'
import { rm } from 'node:fs/promises'
import { pipeline } from 'node:stream/promises'

import { repeat } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { SelfUpdateDownloadProgress } from '../../../shared/frame/updater/channels.ts'
import {
  DownloadUpdate4xxError,
  DownloadUpdate5xxError,
  DownloadUpdateNetworkError,
  DownloadUpdateStreamError,
  DownloadUpdateUnknownError,
} from '../../../shared/frame/updater/errors.ts'
import type { SelfUpdaterError } from '../../../shared/frame/updater/errors.ts'
import { describeThrown } from './describe-thrown.ts'
import { makeFeedUrl, SelfUpdaterHelper } from './feed.ts'

const LOOK_PAUSE_MS = 200
const PATIENCE_MS = 10_000

export interface BinaryDownload {
  selfUpdateUrl: string
  /** Relative to the update address. */
  fileName: string
  installerPath: string
  fetch: typeof globalThis.fetch
  clock: Clock
  /** Gets the function that cancels this download. */
  onCancellable(cancel: () => void): void
  onProgress(progress: SelfUpdateDownloadProgress): void
}

export type DownloadOutcome = Result<SelfUpdaterError, 'completed' | 'not completed'>

function refuseStatus(status: number): SelfUpdaterError | null {
  if (SelfUpdaterHelper.is4xxError(status)) return DownloadUpdate4xxError.make(null)
  if (SelfUpdaterHelper.is5xxError(status)) return DownloadUpdate5xxError.make(null)
  return SelfUpdaterHelper.isError(status) ? DownloadUpdateUnknownError.make(null) : null
}

export async function downloadUpdateBinary(download: BinaryDownload): Promise<DownloadOutcome> {
  const url = makeFeedUrl(download.selfUpdateUrl, download.fileName)
  if (isLeft(url)) return url
  const cancellation = new AbortController()
  const cancel = () => cancellation.abort()
  const progress: SelfUpdateDownloadProgress = { total: null, transferred: 0 }
  const stopWatching = watchProgress(download, progress, cancel)
  download.onCancellable(cancel)
  try {
    return await transfer(download, url.right, progress, cancellation.signal)
  } finally {
    stopWatching()
  }
}

/** The time counts from the start, so this also ends a request that the server accepts but never answers. */
function watchProgress(
  { clock, onProgress }: BinaryDownload,
  progress: SelfUpdateDownloadProgress,
  cancel: () => void,
): () => void {
  let last = 0
  // Counts the checks instead of the time of day, which jumps when the machine wakes up or its clock is set.
  let idleLooks = 0
  return repeat(clock, LOOK_PAUSE_MS, () => {
    const { transferred } = progress
    if (transferred !== last) {
      last = transferred
      idleLooks = 0
      onProgress({ ...progress })
    } else if (++idleLooks * LOOK_PAUSE_MS > PATIENCE_MS) {
      cancel()
    }
  })
}

async function* count(
  pieces: AsyncIterable<Uint8Array> | Iterable<Uint8Array>,
  progress: SelfUpdateDownloadProgress,
): AsyncGenerator<Uint8Array> {
  for await (const piece of pieces) {
    yield piece
    progress.transferred += piece.length
  }
}

async function transfer(
  { fetch, installerPath }: BinaryDownload,
  url: string,
  progress: SelfUpdateDownloadProgress,
  signal: AbortSignal,
): Promise<DownloadOutcome> {
  const failed = (error: SelfUpdaterError): DownloadOutcome =>
    signal.aborted ? right('not completed') : left(error)

  let reply: Response
  try {
    reply = await fetch(url, { headers: { 'Content-Type': 'application/octet-stream' }, signal })
  } catch (thrown) {
    return failed(DownloadUpdateNetworkError.make(describeThrown(thrown)))
  }
  const refusal = refuseStatus(reply.status)
  if (refusal) {
    await reply.body?.cancel()
    return left(refusal)
  }
  progress.total = Number(reply.headers.get('content-length')) || null
  try {
    await rm(installerPath, { force: true })
    // Systems other than Windows only start files that are marked as executable.
    const file = createWriteStream(installerPath, { mode: 0o700 })
    await pipeline(count(reply.body ?? [], progress), file, { signal })
    return right('completed')
  } catch {
    return failed(DownloadUpdateStreamError.make(null))
  }
}
