/** Texts from players' machines can be a megabyte long, and a single table cell with one freezes the page. */
export const MOST_CHARACTERS = 500

export const cutLongText = (text: string): string =>
  text.length > MOST_CHARACTERS ? `${text.slice(0, MOST_CHARACTERS)}…` : text

/** Keeps the end, because a path's end says more than its beginning. */
export const cutLongPath = (path: string): string =>
  path.length > MOST_CHARACTERS ? `…${path.slice(-MOST_CHARACTERS)}` : path
