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

/** Joins the pieces with exactly one slash. Slashes inside a piece stay, and an empty piece counts as a piece. */
export function combinePaths(...pieces: string[]): string {
  if (pieces.some((piece) => typeof piece !== 'string')) {
    throw new Error('combinePaths error: one of the path is not a string')
  }
  return pieces.map((piece) => trimCharFromStringEdges(piece)).join('/')
}

/**
 * Appends the pieces to the path of `base`. The last piece may contain a query. The path is appended to the origin as
 * text and not resolved against it, because a path that starts with two slashes would name another host, and that host
 * would then get the member's token.
 */
export function combineURLPaths(base: string, ...pieces: string[]): string {
  const { origin, pathname } = new URL(base)
  const path = combinePaths(pathname, ...pieces)
  return new URL(origin + (path.startsWith('/') ? path : `/${path}`)).href
}

export type QueryValue = string | number | boolean | null | undefined

/** Leaves out parameters that are null or undefined. The "?" stays even if no parameter is left. */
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
