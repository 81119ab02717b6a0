/** Reads the output of the maker's tool, however the system splits it into pieces. */
import { keepEnd } from '../../processes/output.ts'

export interface ToolOutputReader {
  read(piece: string): void
  /** Reads what came without a line end before the tool ended. */
  end(): void
}

/** No record is nearly that long, so longer text without a line end is dropped. */
const LONGEST_RECORD = 1024 * 1024

function parseRecord(text: string): object | null {
  const trimmed = text.trim()
  // Skips all other text, which the parser rejects only slowly.
  if (!trimmed.startsWith('{') || !trimmed.endsWith('}')) return null
  try {
    return JSON.parse(trimmed) as object
  } catch {
    return null
  }
}

/** A piece of this length contains dozens of records, far more than can be shown. */
const FLOOD = 8 * 1024

interface RecordReaderOptions {
  /**
   * For progress, of which only the newest matters. In a flood of records, only the first and the last are read,
   * unless the text matches this.
   */
  skimsExceptFor?: RegExp
}

/** Passes on every JSON object, whether it is a whole piece, a line, or a line that arrives in several pieces. */
export function makeRecordReader(
  onRecord: (record: unknown) => void,
  { skimsExceptFor }: RecordReaderOptions = {},
): ToolOutputReader {
  let rest = ''
  const take = (text: string): boolean => {
    const record = parseRecord(text)
    if (record) onRecord(record)
    return record !== null
  }
  const canSkim = (text: string) =>
    text.length > FLOOD && skimsExceptFor !== undefined && !skimsExceptFor.test(text)

  return {
    read(piece) {
      if (take(piece)) {
        rest = ''
        return
      }
      const text = rest + piece
      const end = text.lastIndexOf('\n')
      rest = text.slice(end + 1)
      if (end !== -1) {
        const whole = text.slice(0, end)
        const lines = canSkim(whole)
          ? [whole.slice(0, whole.indexOf('\n')), whole.slice(whole.lastIndexOf('\n') + 1)]
          : whole.split('\n')
        for (const line of lines) take(line)
      }
      // The tool writes no line end after some records.
      if (take(rest) || rest.length > LONGEST_RECORD) rest = ''
    },
    end() {},
  }
}

const REMAINING_JOBS = /Remaining DB job:\s*(\d+)/g
const LONGEST_REMAINING_JOBS = 100

/** While staging, the tool prints the number of remaining database jobs as plain text. */
export function makeRemainingJobsReader(onCount: (count: number) => void): ToolOutputReader {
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
      // A number at the very end may continue in the next piece.
      take(text, (end) => end < text.length)
      rest = rest.slice(-LONGEST_REMAINING_JOBS)
    },
    end: () => take(rest, () => true),
  }
}

const STDOUT_NOT_ENOUGH_SPACE = 'There is not enough space on the disk'
const KEPT_CHARACTERS = 64 * 1024

export interface CollectedOutput {
  add(piece: string): void
  hasFilledDisk(): boolean
  /** Only the last part, because a download may write for hours. */
  text(): string
}

export function collectOutput(): CollectedOutput {
  const end = keepEnd(KEPT_CHARACTERS)
  let hasFilledDisk = false
  /** The last characters so far, because the message may arrive in two pieces. */
  let seam = ''
  return {
    add(piece) {
      const noticeLength = STDOUT_NOT_ENOUGH_SPACE.length
      const join = seam + piece.slice(0, noticeLength)
      hasFilledDisk ||= piece.includes(STDOUT_NOT_ENOUGH_SPACE) || join.includes(STDOUT_NOT_ENOUGH_SPACE)
      seam = (piece.length < noticeLength ? join : piece).slice(-noticeLength)
      end.add(piece)
    },
    hasFilledDisk: () => hasFilledDisk,
    text: end.text,
  }
}

const HIDDEN = '[Redacted]'

/** For logs and the page, because the tool may repeat its arguments. */
export const hideSecrets = (text: string, secrets: readonly (string | null | undefined)[]): string =>
  secrets.reduce<string>((hidden, secret) => (secret ? hidden.replaceAll(secret, HIDDEN) : hidden), text)

/** Returns where in the text a secret may begin that continues in the next piece. */
function findBeginning(text: string, secret: string): number {
  const isBeginning = (at: number) => secret.startsWith(text.slice(at))
  let at = text.indexOf(secret[0]!, Math.max(0, text.length - secret.length + 1))
  while (at !== -1 && !isBeginning(at)) at = text.indexOf(secret[0]!, at + 1)
  return at === -1 ? text.length : at
}

/**
 * Like `hideSecrets`, for text that arrives in pieces. Holds back what may be the beginning of a secret; `end` returns
 * the rest.
 */
export function makeSecretHider(secrets: readonly (string | null | undefined)[]) {
  const known = secrets.filter((secret): secret is string => Boolean(secret))
  let begun = ''
  return {
    read(piece: string): string {
      const text = hideSecrets(begun + piece, known)
      const shownLength = Math.min(text.length, ...known.map((secret) => findBeginning(text, secret)))
      begun = text.slice(shownLength)
      return text.slice(0, shownLength)
    },
    end: () => begun,
  }
}
