/** `JSON.parse` for texts of many megabytes, such as the manifest of a large build, without blocking the event loop. */
import { beginTurn } from './turns.ts'

/** Texts up to this length are parsed within a few milliseconds. */
const LARGE_TEXT = 500_000
const PIECE = 50_000
/** The long lists of a build are nested less deeply than this. */
const DEEPEST = 10
const SPACES: ReadonlySet<string> = new Set([' ', '\n', '\r', '\t'])

export const isLargeText = (text: string): boolean => text.length > LARGE_TEXT

/** Rejects with the error of `JSON.parse` if the text is invalid. */
export async function parseLargeJson(text: string): Promise<unknown> {
  try {
    return await parseInPieces(text)
  } catch {
    // The parser below handles only common JSON. `JSON.parse` decides about everything else.
    return JSON.parse(text)
  }
}

type Container = unknown[] | Record<string, unknown>

function expect(isAsExpected: boolean): asserts isAsExpected {
  if (!isAsExpected) throw new Error('Unusual JSON')
}

async function parseInPieces(text: string): Promise<unknown> {
  const turn = beginTurn()
  /** The text before this index has been parsed. */
  let at = 0

  function skipSpaces(): void {
    while (SPACES.has(text[at]!)) at += 1
  }

  function readText(): string {
    expect(text[at] === '"')
    const start = at
    at = findTextEnd(text, start) + 1
    return JSON.parse(text.slice(start, at)) as string
  }

  async function readValue(depth: number): Promise<unknown> {
    expect(depth <= DEEPEST)
    skipSpaces()
    if (text[at] === '[') return readContainer([], ']', depth)
    return text[at] === '{' ? readContainer({}, '}', depth) : readText()
  }

  /** Parses many small entries at once. An entry that is longer than a piece is read part by part. */
  async function readContainer(container: Container, bracket: string, depth: number): Promise<Container> {
    const start = at
    do {
      if (turn.isOver()) await turn.next()
      expect(at === start || text[at] === ',')
      at += 1
      const end = findPieceEnd(text, at)
      if (end === null) {
        await readLargeEntry(container, depth)
      } else {
        const hasEntries = addEntries(container, text.slice(at, end))
        expect(hasEntries || (at === start + 1 && text[end] === bracket))
        at = end
      }
    } while (text[at] !== bracket)
    at += 1
    return container
  }

  async function readLargeEntry(container: Container, depth: number): Promise<void> {
    if (Array.isArray(container)) {
      container.push(await readValue(depth + 1))
    } else {
      skipSpaces()
      const name = readText()
      skipSpaces()
      expect(text[at] === ':' && name !== '__proto__')
      at += 1
      container[name] = await readValue(depth + 1)
    }
    skipSpaces()
  }

  const value = await readValue(0)
  skipSpaces()
  expect(at === text.length)
  // The caller will work on such a large value for a while, so let others run first.
  await turn.next()
  return value
}

/** Returns the index of the quote that closes the string. */
function findTextEnd(text: string, start: number): number {
  for (let end = text.indexOf('"', start + 1); end !== -1; end = text.indexOf('"', end + 1)) {
    let backslashes = 0
    while (text[end - 1 - backslashes] === '\\') backslashes += 1
    if (backslashes % 2 === 0) return end
  }
  throw new Error('A text without an end')
}

/**
 * Returns the index of the closing bracket, or else of the last comma within one piece. Returns null if the next entry
 * is longer than a piece.
 */
function findPieceEnd(text: string, start: number): number | null {
  let lastComma: number | null = null
  let depth = 0
  for (let at = start; at < start + PIECE; at++) {
    switch (text[at]) {
      case '"':
        at = findTextEnd(text, at)
        break
      case '[':
      case '{':
        depth += 1
        break
      case ']':
      case '}':
        if (depth === 0) return at
        depth -= 1
        break
      case ',':
        if (depth === 0) lastComma = at
        break
      default:
    }
  }
  return lastComma
}

/** Returns false if the text contains no entries. */
function addEntries(container: Container, text: string): boolean {
  if (Array.isArray(container)) {
    const entries = JSON.parse(`[${text}]`) as unknown[]
    for (const entry of entries) container.push(entry)
    return entries.length > 0
  }
  const entries = JSON.parse(`{${text}}`) as Record<string, unknown>
  // `Object.assign` would set the prototype.
  expect(!Object.hasOwn(entries, '__proto__'))
  Object.assign(container, entries)
  return Object.keys(entries).length > 0
}
