import { combineURLPaths } from '../text/urls.ts'

export const combineWithBaseURL = (baseUrl: string, path: string): string => combineURLPaths(baseUrl, path)

/** Leaves out undefined fields, but writes null as "null". The result has no leading "?". */
export function generateSearchParams(fields: object): string {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(fields)) {
    if (value !== undefined) query.append(name, String(value))
  }
  return query.toString()
}
