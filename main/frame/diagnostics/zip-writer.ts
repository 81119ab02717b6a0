/** Writes an archive as a stream, one entry after the other. The files may change or disappear in the meantime. */
import { isUtf8 } from 'node:buffer'
import { createWriteStream } from 'node:fs'
import { open } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'
import path from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'

import { ZipFile } from 'yazl'

const BEST_COMPRESSION = 9

export interface ZipWriter {
  /** Skips a file that cannot be opened. `change` gets the text in pieces of whole lines. */
  addFile(file: string, name: string, change?: (text: string) => string): Promise<void>
  addText(text: string, name: string): void
  finish(): Promise<void>
}

/** Archives separate folders with "/" on every system, and programs that read them take "\" for the same. */
const toEntryName = (name: string): string => name.split(path.sep).join('/').replaceAll('\\', '_')

/** Reads only as much as the file held when it was opened. Otherwise a log that keeps growing would never end. */
async function* readContent(handle: FileHandle, size: number): AsyncGenerator<Buffer> {
  if (size === 0) return
  try {
    yield* handle.createReadStream({ autoClose: false, end: size - 1 })
  } catch (error) {
    console.error('A file of the archive could not be read completely', error)
  }
}

const LONGEST_LINE_BYTES = 1_000_000

async function* changeLines(
  content: AsyncIterable<Buffer>,
  change: (text: string) => string,
): AsyncGenerator<Buffer> {
  // latin1 preserves the bytes of content that is not UTF-8.
  const changeText = (bytes: Buffer) => {
    const encoding = isUtf8(bytes) ? 'utf8' : 'latin1'
    return Buffer.from(change(bytes.toString(encoding)), encoding)
  }
  let rest = Buffer.alloc(0)
  for await (const piece of content) {
    const bytes = Buffer.concat([rest, piece])
    const lineEnd = bytes.lastIndexOf('\n') + 1
    const end = lineEnd === 0 && bytes.length > LONGEST_LINE_BYTES ? bytes.length : lineEnd
    if (end > 0) yield changeText(bytes.subarray(0, end))
    rest = bytes.subarray(end)
  }
  if (rest.length > 0) yield changeText(rest)
}

export function makeZipWriter(archive: string): ZipWriter {
  const zip = new ZipFile()
  const written = pipeline(zip.outputStream, createWriteStream(archive))
  // `finish` reports this error.
  written.catch(() => {})
  return {
    async addFile(file, name, change) {
      const handle = await open(file).catch(() => null)
      if (!handle) return
      try {
        const { mtime, size } = await handle.stat()
        const pieces = readContent(handle, size)
        const content = Readable.from(change ? changeLines(pieces, change) : pieces, { objectMode: false })
        const isRead = new Promise((resolve) => content.once('close', resolve))
        zip.addReadStream(content, toEntryName(name), { mtime, compressionLevel: BEST_COMPRESSION })
        await Promise.race([isRead, written])
      } finally {
        await handle.close()
      }
    },
    addText: (text, name) => zip.addBuffer(Buffer.from(text), name, { compressionLevel: BEST_COMPRESSION }),
    finish() {
      zip.end()
      return written
    },
  }
}
