/** Reading what the maker's tool writes, wherever the system cuts it into pieces. */

export interface OutputReader {
  read(piece: string): void
  /** Takes up what came without a line end before the tool ended. */
  end(): void
}

/** No record is nearly as long; what has no line end for so long is something else. */
const LONGEST_RECORD = 1024 * 1024

function parseRecord(text: string): object | null {
  const trimmed = text.trim()
  // Spares the parser all other text, which it refuses slowly.
  if (!trimmed.startsWith('{') || !trimmed.endsWith('}')) return null
  try {
    return JSON.parse(trimmed) as object
  } catch {
    return null
  }
}

/** Hands on every JSON object: a whole piece, a line, or a line that arrives in parts. */
export function makeRecordReader(onRecord: (record: unknown) => void): OutputReader {
  let rest = ''
  const take = (text: string): boolean => {
    const record = parseRecord(text)
    if (record) onRecord(record)
    return record !== null
  }
  return {
    read(piece) {
      if (take(piece)) {
        rest = ''
        return
      }
      const lines = (rest + piece).split('\n')
      rest = lines.pop()!
      for (const line of lines) take(line)
      // The tool ends some records with nothing at all.
      if (take(rest) || rest.length > LONGEST_RECORD) rest = ''
    },
    end() {},
  }
}

const REMAINING_JOBS = /Remaining DB job:\s*(\d+)/g
const LONGEST_REMAINING_JOBS = 100

/** While it stages, the tool counts its database jobs in plain text. */
export function makeRemainingJobsReader(onCount: (count: number) => void): OutputReader {
  let rest = ''
  function take(text: string, isWhole: (end: number) => boolean): void {
    rest = text
    for (const match of text.matchAll(REMAINING_JOBS)) {
      const end = match.index + match[0].length
      if (!isWhole(end)) break
      onCount(Number(match[1]))
      rest = text.slice(end)
    }
  }
  return {
    read(piece) {
      const text = rest + piece
      // Digits at the very end may go on in the next piece.
      take(text, (end) => end < text.length)
      rest = rest.slice(-LONGEST_REMAINING_JOBS)
    },
    end: () => take(rest, () => true),
  }
}

const DISK_IS_FULL = 'There is not enough space on the disk'
const KEPT_CHARACTERS = 64 * 1024

export interface CollectedOutput {
  add(piece: string): void
  hasFilledDisk(): boolean
  /** The last part of it: a download may write for hours. */
  text(): string
}

export function collectOutput(): CollectedOutput {
  let text = ''
  let hasFilledDisk = false
  return {
    add(piece) {
      const seam = text.slice(-DISK_IS_FULL.length)
      hasFilledDisk ||= (seam + piece).includes(DISK_IS_FULL)
      text += piece
      if (text.length > 2 * KEPT_CHARACTERS) text = text.slice(-KEPT_CHARACTERS)
    },
    hasFilledDisk: () => hasFilledDisk,
    text: () => text.slice(-KEPT_CHARACTERS),
  }
}

const HIDDEN = '[Redacted]'

/** For logs and the page: the tool may repeat what it was given. */
export const hideSecrets = (text: string, secrets: readonly (string | null | undefined)[]): string =>
  secrets.reduce<string>((hidden, secret) => (secret ? hidden.replaceAll(secret, HIDDEN) : hidden), text)
