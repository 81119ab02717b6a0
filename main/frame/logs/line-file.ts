import { appendFile, mkdir, rename, stat } from 'node:fs/promises'
import path from 'node:path'

const LARGEST_FILE_BYTES = 10_000_000

export interface LineFile {
  /** Returns at once. Lines are written in the order of the calls; lines that cannot be written are dropped. */
  write(line: string): void
  /** Resolves once all lines so far are in the file. */
  settled(): Promise<void>
}

/**
 * A text file to which lines are added. Once it is longer than `maxBytes`, it gets ".old" in its name, and a new file
 * begins.
 */
export function makeLineFile(file: string, { maxBytes = LARGEST_FILE_BYTES } = {}): LineFile {
  let waiting: string[] = []
  let writing: Promise<void> | null = null
  let size: number | null = null

  async function append(text: string): Promise<void> {
    size ??= await stat(file).then(
      (facts) => facts.size,
      () => 0,
    )
    if (size > maxBytes) {
      const { dir, name, ext } = path.parse(file)
      await rename(file, path.join(dir, `${name}.old${ext}`))
      size = 0
    }
    await appendFile(file, text)
    size += Buffer.byteLength(text)
  }

  async function writeAll(): Promise<void> {
    // Collects the lines of the same moment, so that they are written together.
    await Promise.resolve()
    while (waiting.length > 0) {
      const text = waiting.join('')
      waiting = []
      await append(text).catch(async () => {
        size = null
        // The member may have deleted the log folder.
        await mkdir(path.dirname(file)).catch(() => {})
        await appendFile(file, text).catch(() => {})
      })
    }
    writing = null
  }

  return {
    write(line) {
      waiting.push(`${line}\n`)
      writing ??= writeAll()
    },
    settled: async () => {
      await writing
    },
  }
}
