/** Writing a run of bytes into an open file, with the disk at work while the next bytes arrive. */
import type { FileHandle } from 'node:fs/promises'

/** Less is not worth a write of its own. While one goes on, all that arrives waits for the next. */
const SMALLEST_WRITE_BYTES = 2 ** 17
/** Beyond this the sender has to wait for the disk. */
const MOST_WAITING_BYTES = 2 ** 21

export interface RangeWriter {
  /** Returns a promise while the disk is behind, to be awaited before the next piece. Rejects like `end`. */
  write(piece: Uint8Array): Promise<void> | undefined
  /** Resolves once every byte is stored. */
  end(): Promise<void>
}

export interface RangeTarget {
  handle: Pick<FileHandle, 'writev'>
  position: number
  /** The first write waits for it. Its failure is the writer's own. */
  isReady?: Promise<unknown>
  /** Told after every write how many bytes have been stored in all. */
  onStored?: (bytes: number) => void
}

export function makeRangeWriter({
  handle,
  position,
  isReady = Promise.resolve(),
  onStored,
}: RangeTarget): RangeWriter {
  let gathered: Uint8Array[] = []
  let gatheredBytes = 0
  let storedBytes = 0
  /** The write that goes on now, or what the first one waits for. */
  let current: Promise<unknown> = isReady
  let storing: Promise<void> | null = null
  // Until somebody writes, nobody waits for it.
  isReady.catch(() => {})

  async function storeGathered(): Promise<void> {
    await isReady
    while (gatheredBytes > 0) {
      const [pieces, bytes] = [gathered, gatheredBytes]
      gathered = []
      gatheredBytes = 0
      current = writeAll(handle, pieces, bytes, position + storedBytes)
      await current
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
      if (gatheredBytes < SMALLEST_WRITE_BYTES) return undefined
      void store()
      return gatheredBytes < MOST_WAITING_BYTES ? undefined : current.then(() => {})
    },
    end: store,
  }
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
