/** Reads the current page of a list screen from its address. Queries may begin with a "?". */
export { countOffset } from '../../../foundation/page-utilities/page-utilities.tsx'

const DEFAULT_LIMIT = 20

/** The fallback replaces a missing or invalid number. */
function readNumber(query: string, name: string, fallback: number): number {
  const value = Number(new URLSearchParams(query).get(name) || Number.NaN)
  return Number.isFinite(value) ? value : fallback
}

export function getPageFromUrl(query: string): number {
  const page = readNumber(query, 'page', 1)
  return page > 0 ? page : 1
}

export const getOffset = (query: string): number => readNumber(query, 'offset', 0)

/** For addresses that contain the offset of the first row instead of the page. */
export const getCurrentPage = (query: string): number =>
  Math.floor(getOffset(query) / (readNumber(query, 'limit', DEFAULT_LIMIT) || DEFAULT_LIMIT)) + 1

export function doResetUrlPage({ search }: { search: string }): string {
  const query = new URLSearchParams(search)
  query.set('page', '1')
  return query.toString()
}
