/** Sends one range request and writes the reply to its position on disk. */
import { createHash } from 'node:crypto'
import { open } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'

import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { FileAccessErrorHelper } from '../../../shared/installers/file-access-error.ts'
import {
  InstallNetworkConnectionError,
  InstallNetworkNotOkError,
  InstallNetworkUnexpectedPayloadError,
  PatchErrorFileWrite,
  PatchStopInterrupt,
} from '../../../shared/installers/install-errors.ts'
import type { BlockFetcher, BlockReply } from './block-fetcher.ts'
import type { RemotePatchStreamInfo } from './remote-plan.ts'
import { makeStopwatch } from './speed-limit.ts'
import type { ThrottleGroup } from './speed-limit.ts'
import type { StreamSpeedRegulator } from './speed-regulator.ts'
import { makeRangeWriter } from './write-range.ts'

export interface RemotePatchStream {
  url: string
  additionalHTTPHeaders: Record<string, string>
  streamInfo: RemotePatchStreamInfo
  abortSignal: AbortSignal
  fetcher: BlockFetcher
  clock: Clock
  speedRegulator: StreamSpeedRegulator
  throttleGroup: ThrottleGroup | null
  /**
   * Runs at the same time as the request. The first write waits for it, and nothing is written if it returns an error.
   */
  prepareFile?: ((handle: FileHandle) => Promise<ErrorRecord | null>) | null
  isHashed: boolean
  /** Called with the number of bytes stored so far. Called with 0 if they turn out to be unreliable. */
  onBytesWrittenIntoDisk(bytes: number): void
}

/** `digest` is the SHA-256 of the received bytes, or null unless `isHashed` is set. */
export type StreamOutcome = Result<ErrorRecord, { digest: string | null }>

export async function initiateRemotePatchStream(stream: RemotePatchStream): Promise<StreamOutcome> {
  let handle: FileHandle | null = null
  let preparation: Promise<ErrorRecord | null> | null = null
  try {
    // Opened before the request is sent: if the reply had to wait for it, the connection might break in the meantime.
    handle = await openForWriting(stream.streamInfo.filePath)
    preparation = stream.prepareFile?.(handle) ?? null
    const reply = await requestRange(stream)
    const refusal = refuseReply(reply, stream.streamInfo)
    if (!refusal) return await storeBody(reply, handle, preparation, stream)
    reply.discard()
    return left(refusal)
  } catch (thrown) {
    return left(stream.abortSignal.aborted ? PatchStopInterrupt.make(null) : toStreamError(thrown))
  } finally {
    await preparation
    await handle?.close()
  }
}

/** Carries an error record through the reading loop. Everything else that is thrown there is a connection error. */
class StoreFailure extends Error {
  readonly record: ErrorRecord
  constructor(record: ErrorRecord) {
    super(record.load.sign)
    this.record = record
  }
}

const toStreamError = (thrown: unknown): ErrorRecord =>
  thrown instanceof StoreFailure ? thrown.record : connectionError(thrown)

/** Only copies the code or name. The error itself may contain the request, and so the signed address. */
function connectionError(thrown: unknown): ErrorRecord {
  const { name, code } = thrown as NodeJS.ErrnoException
  return InstallNetworkConnectionError.make({ message: code ?? name ?? 'The connection failed' })
}

async function requestRange(stream: RemotePatchStream): Promise<BlockReply> {
  const { sourceStartOffset, sourceEndOffset } = stream.streamInfo
  const range = `bytes=${sourceStartOffset}-${sourceEndOffset}`
  return stream.fetcher.get(stream.url, {
    headers: { ...stream.additionalHTTPHeaders, Range: range },
    signal: stream.abortSignal,
  })
}

function refuseReply({ status, headers }: BlockReply, plan: RemotePatchStreamInfo): ErrorRecord | null {
  if (status < 200 || status > 299) return InstallNetworkNotOkError.make({ code: status })
  const firstByte = /^bytes (\d+)-/.exec(String(headers['content-range'] ?? ''))?.[1]
  const isAsked =
    firstByte === undefined
      ? status !== 200 || isWholeFile(headers, plan)
      : Number(firstByte) === plan.sourceStartOffset
  return isAsked
    ? null
    : InstallNetworkConnectionError.make({ message: 'The reply does not hold the bytes asked for' })
}

/**
 * A server or cache without support for ranges replies with status 200 and the whole file. A hotel's network does the
 * same with its sign-in page, which has a different length.
 */
function isWholeFile(headers: BlockReply['headers'], plan: RemotePatchStreamInfo): boolean {
  const { sourceStartOffset, sourceEndOffset, sourceMaxOffset } = plan
  const lengthBytes = Number(headers['content-length'] ?? sourceMaxOffset + 1)
  return sourceStartOffset === 0 && sourceEndOffset === sourceMaxOffset && lengthBytes === sourceMaxOffset + 1
}

async function storeBody(
  { status, readBody }: BlockReply,
  handle: FileHandle,
  preparation: Promise<ErrorRecord | null> | null,
  stream: RemotePatchStream,
): Promise<StreamOutcome> {
  const { bytesToFetch, destinationStartOffset, reconstructed } = stream.streamInfo
  const writer = makeRangeWriter({
    handle,
    position: destinationStartOffset,
    mayLeaveGaps: reconstructed,
    isReady: mayWrite(preparation),
    onStored: stream.onBytesWrittenIntoDisk,
  })
  const hash = stream.isHashed ? createHash('sha256') : null
  const pace = makePace(stream)
  let received = 0
  const take = (piece: unknown): Promise<void> | undefined => {
    if (!(piece instanceof Uint8Array)) return Promise.reject(new StoreFailure(unexpectedPayload(piece)))
    received += piece.length
    if (received > bytesToFetch) return Promise.reject(new SurplusBytes())
    hash?.update(piece)
    return both(duringWrite(writer.write(piece)), pace.hold(piece.length))
  }
  try {
    await readBody(take)
  } catch (thrown) {
    if (!(thrown instanceof SurplusBytes)) throw thrown
  } finally {
    pace.end()
    // Bytes that arrived before a failure are kept: the next request asks only for the rest.
    await duringWrite(writer.end())
  }
  if (received === bytesToFetch) return right({ digest: hash ? hash.digest('hex') : null })
  // If a reply names no range, only its length can show that it was the file. With a wrong length, its bytes are
  // dropped.
  if (received > bytesToFetch || status === 200) await forgetStream(handle, stream)
  return left(wrongByteCount(bytesToFetch, received))
}

async function mayWrite(preparation: Promise<ErrorRecord | null> | null): Promise<void> {
  const refusal = await preparation
  if (refusal) throw new StoreFailure(refusal)
}

class SurplusBytes extends Error {}

/** Returns no promise if there is nothing to wait for, as with most pieces. */
function both(first?: Promise<void>, second?: Promise<void>): Promise<void> | undefined {
  return first && second ? Promise.all([first, second]).then(() => {}) : (first ?? second)
}

/** Drops everything that was received. If the sender ignored the end of the range, its bytes may be wrong as well. */
async function forgetStream(handle: FileHandle, { streamInfo, onBytesWrittenIntoDisk }: RemotePatchStream) {
  if (!streamInfo.reconstructed) await duringWrite(handle.truncate(streamInfo.destinationStartOffset))
  onBytesWrittenIntoDisk(0)
}

async function openForWriting(file: string): Promise<FileHandle> {
  try {
    return await open(file, 'r+')
  } catch (thrown) {
    throw writeFailure(thrown)
  }
}

function duringWrite(work: Promise<void> | undefined): Promise<void> | undefined {
  return work?.catch((thrown: unknown) => {
    throw writeFailure(thrown)
  })
}

const writeFailure = (thrown: unknown) =>
  thrown instanceof StoreFailure
    ? thrown
    : new StoreFailure(PatchErrorFileWrite.make(FileAccessErrorHelper.fromUnknownError(thrown)))

const unexpectedPayload = (piece: unknown) =>
  InstallNetworkUnexpectedPayloadError.make({ description: `The body arrived as ${typeof piece}` })

const wrongByteCount = (expected: number, actual: number) =>
  InstallNetworkConnectionError.make({
    message: 'Bytes written does not match expected bytes to fetch',
    data: { expected, actual },
  })

interface Pace {
  hold(bytes: number): Promise<void> | undefined
  end(): void
}

/** Counts the received bytes, and delays the stream while it is faster than the member's limit. */
function makePace({ speedRegulator, throttleGroup, clock, abortSignal }: RemotePatchStream): Pace {
  if (!throttleGroup) {
    const hold = (bytes: number) => {
      speedRegulator.registerBytesStream(bytes, { isLimited: false })
      return undefined
    }
    return { hold, end: () => {} }
  }
  const watch = makeStopwatch(clock)
  let pausedUntil = 0
  const end = speedRegulator.subscribe('lag', (lagMs) => {
    pausedUntil = watch() + Math.round(lagMs)
  })
  const hold = async (bytes: number): Promise<void> => {
    speedRegulator.registerBytesStream(bytes)
    await throttleGroup.take(bytes, abortSignal)
    const lagMs = pausedUntil - watch()
    if (lagMs > 0) await sleep(lagMs, clock, abortSignal)
  }
  return { hold, end }
}
