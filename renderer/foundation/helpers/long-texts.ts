/** What players' machines send may be a megabyte long, and a single cell of that holds up the whole page. */
export const MOST_CHARACTERS = 500

export const cutLongText = (text: string): string =>
  text.length > MOST_CHARACTERS ? `${text.slice(0, MOST_CHARACTERS)}…` : text

/** The end of a path says more than its beginning. */
export const cutLongPath = (path: string): string =>
  path.length > MOST_CHARACTERS ? `…${path.slice(-MOST_CHARACTERS)}` : path
