/** Writing a run of bytes into an open file, with the disk at work while the next bytes arrive. */
import type { FileHandle } from 'node:fs/promises'

/** Less is not worth a write of its own. While some go on, all that arrives waits for the next ones. */
const SMALLEST_BATCH_BYTES = 2 ** 17
/** For a larger write the system looks for memory in large pieces. That made Linux two or three times slower. */
const LARGEST_WRITE_BYTES = 2 ** 17
/** Beyond this the sender has to wait for the disk. */
const MOST_WAITING_BYTES = 2 ** 21

export interface RangeWriter {
  /**
   * Returns a promise while the disk is behind, to be awaited before the next piece. Rejects like `end`. The piece
   * must not be used any more: its memory is given back as soon as it is stored.
   */
  write(piece: Uint8Array): Promise<void> | undefined
  /** Resolves once every byte is stored. */
  end(): Promise<void>
}

export interface RangeTarget {
  handle: Pick<FileHandle, 'writev'>
  position: number
  /** Not for a file whose length tells how much of it is there: a hub that ends may leave bytes out then. */
  mayLeaveGaps?: boolean
  /** The first write waits for it. Its failure is the writer's own. */
  isReady?: Promise<unknown>
  /** Told now and then how many bytes have been stored in all. */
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
  /** The writes that go on now, or what the first one waits for. */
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
    // One that has failed stays, and with it its failure.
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

/** All writes are started at once. When it rejects, none of them goes on any more. */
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
 * Gigabytes pass through here, and the engine would notice late that they are garbage. Only whoever holds a whole
 * buffer can know that nobody else reads from it.
 */
function giveBack({ buffer, byteLength }: Uint8Array): void {
  if (buffer instanceof ArrayBuffer && buffer.byteLength === byteLength) buffer.transfer(0)
}

/** A disk that fills up takes only a part of the bytes at first and refuses the next write. */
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
