/**
 * Filters of the access page. They come from the address; what the address leaves out comes from the member's last
 * visit.
 */
import { keptTextHere } from '../../foundation/hooks/hooks.ts'
import { useQueryParams } from '../../page-shell/hooks/query-params.ts'

export type AccessSetting = 'type' | 'archive' | 'sort'

const kept = {
  type: keptTextHere('access.channelFilter'),
  archive: keptTextHere('access.archiveFilter'),
  sort: keptTextHere('access.sortFilter'),
}

export function useAccessFilter() {
  const { getSearchQueryStringValue, setQueryParam, removeQueryParams, updateQueryParam } = useQueryParams()
  const find = (setting: AccessSetting) => getSearchQueryStringValue(setting) || kept[setting].get()

  function write(name: AccessSetting | 'search', value: string): void {
    if (value) setQueryParam(name, value)
    else removeQueryParams(name)
    updateQueryParam()
  }
  return {
    type: find('type'),
    archive: find('archive'),
    sort: find('sort'),
    search: getSearchQueryStringValue('search'),
    setSearch: (text: string) => write('search', text),
    choose(setting: AccessSetting, value: string): void {
      kept[setting].set(value)
      write(setting, value)
    },
  }
}

export type AccessFilter = ReturnType<typeof useAccessFilter>

const isChannelType = (type: string): type is 'distribution' | 'playtest' =>
  type === 'distribution' || type === 'playtest'

/** True with a channel type or a search. */
export const isAccessNarrowed = ({ type, search }: AccessFilter): boolean =>
  isChannelType(type) || search !== ''

/** The request for the list. Archived channels can be added to the others, but not listed alone. */
export const toQuestion = ({ type, archive, sort, search }: AccessFilter) => ({
  ...(isChannelType(type) && { type }),
  ...(archive === '' && { archived: false }),
  ...(sort && { sortBy: sort }),
  ...(search && { search }),
  withGroup: true,
  withViewer: true,
  public: false,
})
