import { left, right } from './result.ts'
import type { Result } from './result.ts'

/** Runs of plain characters and of quoted stretches, written one after another. */
const TOKEN = /(?:[^\s"]|"[^"]*")+/g

/** Splits a command line at blanks outside double quotes. The quotes stay in the tokens. */
export function splitStringWhitespaceWithIgnoreInsideDoubleQuote(
  text: string | null | undefined,
): Result<null | string[], string[]> {
  if (!text) return left(null)
  const tokens = text.match(TOKEN)
  return tokens ? right([...tokens]) : left([])
}
