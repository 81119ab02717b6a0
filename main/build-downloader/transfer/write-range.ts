/** Writing a run of bytes into an open file, with the disk at work while the next bytes arrive. */
import type { FileHandle } from 'node:fs/promises'

const GATHERED_BYTES = 2 ** 20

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
  let writing: Promise<void> = isReady.then(() => {})
  writing.catch(() => {})

  async function store(pieces: Uint8Array[], bytes: number): Promise<void> {
    await writeAll(handle, pieces, bytes, position + storedBytes)
    storedBytes += bytes
    onStored?.(storedBytes)
  }

  /** One write is in flight while the next is gathered. */
  function flush(): Promise<void> {
    const [pieces, bytes, before] = [gathered, gatheredBytes, writing]
    gathered = []
    gatheredBytes = 0
    writing = before.then(() => store(pieces, bytes))
    writing.catch(() => {})
    return before
  }

  return {
    write(piece) {
      gathered.push(piece)
      gatheredBytes += piece.length
      return gatheredBytes < GATHERED_BYTES ? undefined : flush()
    },
    async end() {
      if (gatheredBytes > 0) await flush()
      await writing
    },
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
