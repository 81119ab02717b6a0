/** Remembers the query of a list page in local storage, until the member returns to the page. */
import type { Codec } from '../../../shared/core/codec.ts'
import { createQuerySearchObject, removeSearchParamWithoutPath } from '../../../shared/text/query.ts'
import { keptTextHere } from '../hooks/kept-here.ts'
import { CURRENT_REDIRECT_USER_QUERY } from './redirect-user.ts'

type Replace = (address: string) => unknown

const normalise = (query: string): string => new URLSearchParams(query).toString()

/** The normalised query. Null when the page does not accept it. */
function queryDecoder(query: string, codec: Codec<unknown>): string | null {
  return codec.is(createQuerySearchObject(new URLSearchParams(query))) ? normalise(query) : null
}

const loadPersistentState = (key: string): string | null => keptTextHere(key, null).get()

const loadQueryFromLocalStorage = (key: string, codec: Codec<unknown>): string | null =>
  queryDecoder(loadPersistentState(key) ?? '', codec)

/** Removes the user id that a link into the web console carries: it applies to this visit only. */
const setPersistentState = (query: string, key: string): void =>
  keptTextHere(key).set(removeSearchParamWithoutPath(query, CURRENT_REDIRECT_USER_QUERY))

function removePersistentState(key: string, query: string, pathname: string, replace: Replace): void {
  keptTextHere(key).forget()
  replace(`${pathname}?${query}`)
}

interface PageToInitiate {
  localStorageKey: string
  codec: Codec<unknown>
  isDefaultQuery: (query: string) => boolean
  search: string
  pathname: string
  replace: Replace
}

/** Restores the remembered query, unless the member or a link has already set one. */
function initiatePage(page: PageToInitiate): void {
  const { localStorageKey, codec, isDefaultQuery, search, pathname, replace } = page
  const stored = loadQueryFromLocalStorage(localStorageKey, codec)
  const current = normalise(search)
  if (stored && isDefaultQuery(current)) replace(`${pathname}?${stored}`)
  else if (current !== '') setPersistentState(current, localStorageKey)
}

export const PersistentStateManager = {
  initiatePage,
  setPersistentState,
  loadPersistentState,
  loadQueryFromLocalStorage,
  queryDecoder,
  removePersistentState,
}
