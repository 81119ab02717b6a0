/** Reads and changes the query of a list page's URL. The sort order is stored as `sortBy=field:rule`. */
import { Enum } from '../core/enum.ts'
import { toSnakeCase } from './strings.ts'

export const SortRule = Enum('asc', 'desc')

export const getSearchQueryStringValue = (name: string, search: string): string =>
  new URLSearchParams(search).get(name) ?? ''

export const createQuerySearchObject = (parameters: URLSearchParams): Record<string, string> =>
  Object.fromEntries(parameters)

export const getTotalSearchParams = (parameters: URLSearchParams): number => new Set(parameters.keys()).size

export const getSortByQuery = (search: string): string | null => new URLSearchParams(search).get('sortBy')

function splitSortBy(search: string): [key: string, value: string] {
  const [key, value] = (getSortByQuery(search) ?? '').split(':')
  return value === undefined ? ['', ''] : [key!, value]
}

export const getSortByParamKey = (search: string): string => splitSortBy(search)[0]

export const getSortByParamValue = (search: string): string => splitSortBy(search)[1]

/** The sort order as the backend's lists expect it. */
export function getSortByParam(toSnake: boolean | undefined, search: string): string | undefined {
  if (!getSortByQuery(search)?.includes(':')) return undefined
  const [key, value] = splitSortBy(search)
  return `${toSnake === false ? key : toSnakeCase(key)}:${value}`
}

export function removeSearchParamWithoutPath(search: string, name: string): string {
  const parameters = new URLSearchParams(search)
  parameters.delete(name)
  return parameters.toString()
}

export function removeSearchParameter(address: string, name: string): string {
  const [path = '', ...query] = address.split('?')
  return `${path}?${removeSearchParamWithoutPath(query.join('?'), name)}`
}
