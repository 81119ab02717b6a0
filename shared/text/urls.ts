export function trimCharFromStringEnd(text: string, character = '/'): string {
  let end = text.length
  while (end > 0 && text.endsWith(character, end)) end -= character.length
  return text.slice(0, end)
}

export function trimCharFromStringStart(text: string, character = '/'): string {
  let start = 0
  while (start < text.length && text.startsWith(character, start)) start += character.length
  return text.slice(start)
}

export const trimCharFromStringEdges = (text: string, character = '/'): string =>
  trimCharFromStringEnd(trimCharFromStringStart(text, character), character)

/** Joins with single slashes at the seams. Slashes inside a piece stay, and an empty piece is a part too. */
export function combinePaths(...pieces: string[]): string {
  if (pieces.some((piece) => typeof piece !== 'string')) {
    throw new Error('combinePaths error: one of the path is not a string')
  }
  return pieces.map((piece) => trimCharFromStringEdges(piece)).join('/')
}

/**
 * Keeps the base's own path in front of the pieces. The last piece may carry a query.
 * The path is put after the origin as text, never resolved against it: a path that begins with two slashes
 * would name another host, and that host would get the member's token.
 */
export function combineURLPaths(base: string, ...pieces: string[]): string {
  const { origin, pathname } = new URL(base)
  const path = combinePaths(pathname, ...pieces)
  return new URL(origin + (path.startsWith('/') ? path : `/${path}`)).href
}

export type QueryValue = string | number | boolean | null | undefined

/** Leaves out parameters that are null or absent; the "?" stays even when none is left. */
export function combineURL({
  urlString,
  paths,
  params,
}: {
  urlString: string
  paths: string
  params?: Record<string, QueryValue>
}): string {
  const url = combineURLPaths(urlString, paths)
  if (!params) return url
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(params)) {
    if (value !== null && value !== undefined) query.append(name, String(value))
  }
  return `${url}?${query.toString()}`
}

export const silentUrlBuilder = (text: string): URL | null => URL.parse(text)
