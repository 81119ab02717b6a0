/** Writes a series of bytes to an open file, while the next bytes are still arriving. */
import type { FileHandle } from 'node:fs/promises'

/**
 * Smaller amounts are collected first. While writes are running, everything that arrives is collected for the next
 * ones.
 */
const SMALLEST_BATCH_BYTES = 2 ** 17
/** For larger writes, the system allocates memory in large pieces, which made Linux two or three times slower. */
const LARGEST_WRITE_BYTES = 2 ** 17
/** If more bytes are waiting, the sender has to wait for the disk. */
const MOST_WAITING_BYTES = 2 ** 21

export interface RangeWriter {
  /**
   * Returns a promise while the disk is too slow; await it before the next piece. It rejects like `end`. Do not use
   * the piece afterwards, because its memory is freed once it is stored.
   */
  write(piece: Uint8Array): Promise<void> | undefined
  /** Resolves once every byte is stored. */
  end(): Promise<void>
}

export interface RangeTarget {
  handle: Pick<FileHandle, 'writev'>
  position: number
  /**
   * Allows several writes at once. Not for a file whose length shows how much of it is complete: a crash could leave
   * gaps in it.
   */
  mayLeaveGaps?: boolean
  /** The first write waits for this. If it rejects, the writer rejects with the same error. */
  isReady?: Promise<unknown>
  /** Called now and then with the total number of stored bytes. */
  onStored?: (bytes: number) => void
}

export function makeRangeWriter({
  handle,
  position,
  mayLeaveGaps = false,
  isReady = Promise.resolve(),
  onStored,
}: RangeTarget): RangeWriter {
  const largestWriteBytes = mayLeaveGaps ? LARGEST_WRITE_BYTES : Infinity
  let gathered: Uint8Array[] = []
  let gatheredBytes = 0
  let storedBytes = 0
  /** The running writes. Before the first one, what it waits for. */
  let current: Promise<unknown> = isReady
  let storing: Promise<void> | null = null
  // Nothing awaits it before the first write, and until then a rejection would count as unhandled.
  isReady.catch(() => {})

  async function storeGathered(): Promise<void> {
    await isReady
    while (gatheredBytes > 0) {
      const [pieces, bytes] = [gathered, gatheredBytes]
      gathered = []
      gatheredBytes = 0
      current = writePieces(handle, pieces, position + storedBytes, largestWriteBytes)
      await current
      pieces.forEach(giveBack)
      storedBytes += bytes
      onStored?.(storedBytes)
    }
    // After a failure, `storing` is kept, so that later calls reject with the same error.
    storing = null
  }

  function store(): Promise<void> {
    if (!storing) {
      storing = storeGathered()
      storing.catch(() => {})
    }
    return storing
  }

  return {
    write(piece) {
      gathered.push(piece)
      gatheredBytes += piece.length
      if (gatheredBytes < SMALLEST_BATCH_BYTES) return undefined
      void store()
      return gatheredBytes < MOST_WAITING_BYTES ? undefined : current.then(() => {})
    },
    end: store,
  }
}

/** Starts all writes at once. Rejects only after all of them have ended. */
async function writePieces(
  handle: Pick<FileHandle, 'writev'>,
  pieces: readonly Uint8Array[],
  position: number,
  largestWriteBytes: number,
): Promise<void> {
  const writes: Promise<void>[] = []
  let at = position
  for (let next = 0; next < pieces.length;) {
    const first = next
    let bytes = 0
    do bytes += pieces[next++]!.length
    while (next < pieces.length && bytes + pieces[next]!.length <= largestWriteBytes)
    writes.push(writeAll(handle, pieces.slice(first, next), bytes, at))
    at += bytes
  }
  await Promise.allSettled(writes)
  await Promise.all(writes)
}

/**
 * Frees the memory of a stored piece. Gigabytes pass through here, and the garbage collector would free them too late.
 * A piece that shares its buffer is left alone, because others may still read from it.
 */
function giveBack({ buffer, byteLength }: Uint8Array): void {
  if (buffer instanceof ArrayBuffer && buffer.byteLength === byteLength) buffer.transfer(0)
}

/** A disk that is filling up writes only a part of the bytes at first, and refuses the next write. */
async function writeAll(
  handle: Pick<FileHandle, 'writev'>,
  pieces: Uint8Array[],
  bytes: number,
  position: number,
): Promise<void> {
  const { bytesWritten } = await handle.writev(pieces, position)
  if (bytesWritten >= bytes) return
  const rest = Buffer.concat(pieces).subarray(bytesWritten)
  await writeAll(handle, [rest], rest.length, position + bytesWritten)
}
