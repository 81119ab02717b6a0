import { left, right } from './result.ts'
import type { Result } from './result.ts'

/** A token consists of plain characters and quoted parts, such as `-name="My Game"`. */
const TOKEN = /(?:[^\s"]|"[^"]*")+/g

/** Splits a command line at white space, except inside double quotes. The quotes stay in the tokens. */
export function splitStringWhitespaceWithIgnoreInsideDoubleQuote(
  text: string | null | undefined,
): Result<null | string[], string[]> {
  if (!text) return left(null)
  const tokens = text.match(TOKEN)
  return tokens ? right([...tokens]) : left([])
}
