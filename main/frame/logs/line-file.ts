import { appendFile, mkdir, rename, stat } from 'node:fs/promises'
import path from 'node:path'

const LARGEST_FILE_BYTES = 10_000_000

export interface LineFile {
  /** Returns at once. Lines reach the file in the order of the calls; what can't be written is dropped. */
  write(line: string): void
  /** Resolves once everything given so far is in the file. */
  settled(): Promise<void>
}

/** A text file that grows. Beyond `maxBytes` its content moves to a file named ".old" and it starts over. */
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
    // Lines of the same moment go to the file together.
    await Promise.resolve()
    while (waiting.length > 0) {
      const text = waiting.join('')
      waiting = []
      await append(text).catch(async () => {
        size = null
        // The member may have cleared the log folder away.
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
