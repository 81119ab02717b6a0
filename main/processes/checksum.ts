import { createHash } from 'node:crypto'
import type { Hash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import type { Readable } from 'node:stream'

import { anything } from '../../shared/core/codec.ts'
import type { TypeOf } from '../../shared/core/codec.ts'
import { makeSerializableErrorCodec } from '../../shared/core/errors.ts'
import { left, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'

/** Node's crypto module does not know the algorithm. */
export const ChecksumDigestInvalidError = makeSerializableErrorCodec('ChecksumDigestInvalidError', anything)
export const ChecksumReadStreamError = makeSerializableErrorCodec('ChecksumReadStreamError', anything)
type ChecksumError = TypeOf<typeof ChecksumDigestInvalidError.codec | typeof ChecksumReadStreamError.codec>

/** Returns the SHA-256 in lower-case hex. Rejects when the file cannot be read. */
export async function runChecksum(file: string): Promise<string> {
  return digest(createReadStream(file), createHash('sha256'))
}

/** Reports 1 for each piece read, and once more at the end of the file. */
export async function runChecksumWithProgressUpdater(
  file: string,
  chunkSize: number,
  onProgress: (pieces: 1) => void,
): Promise<string> {
  const content = createReadStream(file, { highWaterMark: chunkSize })
  const hex = await digest(content, createHash('sha256'), () => onProgress(1))
  onProgress(1)
  return hex
}

export async function runChecksumFromStream(
  stream: Readable,
  algorithm: string,
): Promise<Result<ChecksumError, string>> {
  let hash: Hash
  try {
    hash = createHash(algorithm)
  } catch {
    // The stream will not be read, so close its file and ignore its errors, which would end the hub.
    stream.on('error', () => {}).destroy()
    return left(ChecksumDigestInvalidError.make(null))
  }
  try {
    return right(await digest(stream, hash))
  } catch {
    return left(ChecksumReadStreamError.make(null))
  }
}

async function digest(stream: Readable, hash: Hash, onPiece?: () => void): Promise<string> {
  for await (const piece of stream) {
    hash.update(piece as Buffer)
    onPiece?.()
  }
  return hash.digest('hex')
}
