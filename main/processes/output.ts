/** Collects program output of any length, wherever the system splits it. */

export interface KeptEnd {
  add(piece: string): void
  text(): string
  /** Whether the beginning was dropped. */
  isCut(): boolean
}

/** Keeps only the last characters, since a program may write for hours or never stop. */
export function keepEnd(characters: number): KeptEnd {
  const pieces: string[] = []
  let length = 0
  let written = 0
  return {
    add(piece) {
      pieces.push(piece)
      length += piece.length
      written += piece.length
      while (length - pieces[0]!.length >= characters) length -= pieces.shift()!.length
    },
    text: () => pieces.join('').slice(-characters),
    isCut: () => written > characters,
  }
}

/** A longer line is passed on in parts. */
export const LONGEST_LINE = 64 * 1024

/** Puts lines together that arrive in several pieces. `end` passes on a last line that has no line feed. */
export function makeLineReader(onLine: (line: string) => void) {
  let rest = ''
  return {
    read(piece: string): void {
      const lines = piece.split('\n')
      const last = lines.length - 1
      for (const [at, part] of lines.entries()) {
        rest += part
        if (at === last && rest.length <= LONGEST_LINE) return
        onLine(rest.endsWith('\r') ? rest.slice(0, -1) : rest)
        rest = ''
      }
    },
    end(): void {
      if (rest !== '') onLine(rest)
      rest = ''
    },
  }
}
