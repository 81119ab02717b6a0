import { combineURLPaths } from '../text/urls.ts'

export const combineWithBaseURL = (baseUrl: string, path: string): string => combineURLPaths(baseUrl, path)

/** Absent fields are left out and null is written as "null". No leading "?". */
export function generateSearchParams(fields: object): string {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(fields)) {
    if (value !== undefined) query.append(name, String(value))
  }
  return query.toString()
}
