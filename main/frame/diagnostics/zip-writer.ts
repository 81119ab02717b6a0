/** Writes an archive as a stream, one entry after the other, from files that may change or go meanwhile. */
import { createWriteStream } from 'node:fs'
import { open } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'
import path from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'

import { ZipFile } from 'yazl'

const BEST_COMPRESSION = 9

export interface ZipWriter {
  /** Leaves out a file that cannot be opened. */
  addFile(file: string, name: string): Promise<void>
  addText(text: string, name: string): void
  finish(): Promise<void>
}

/** Archives separate folders with "/", whatever the system does, and readers take "\" for the same. */
const toEntryName = (name: string): string => name.split(path.sep).join('/').replaceAll('\\', '_')

/** Reads only what the file held when it was opened: a log that grows during the reading would never end. */
async function* readContent(handle: FileHandle, size: number): AsyncGenerator<Buffer> {
  if (size === 0) return
  try {
    yield* handle.createReadStream({ autoClose: false, end: size - 1 })
  } catch (error) {
    console.error('A file of the archive is cut off', error)
  }
}

export function makeZipWriter(archive: string): ZipWriter {
  const zip = new ZipFile()
  const written = pipeline(zip.outputStream, createWriteStream(archive))
  // `finish` reports it.
  written.catch(() => {})
  return {
    async addFile(file, name) {
      const handle = await open(file).catch(() => null)
      if (!handle) return
      try {
        const { mtime, size } = await handle.stat()
        const content = Readable.from(readContent(handle, size), { objectMode: false })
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
