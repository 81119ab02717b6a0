/** Which channels the page lists. The address tells it, and what the address leaves open is as the member left it. */
import { useQueryParams } from '../../page-shell/hooks/query-params.ts'

export type AccessSetting = 'type' | 'archive' | 'sort'

const STORAGE_KEYS: Readonly<Record<AccessSetting, string>> = {
  type: 'access.channelFilter',
  archive: 'access.archiveFilter',
  sort: 'access.sortFilter',
}

export function useAccessFilter() {
  const { getSearchQueryStringValue, setQueryParam, removeQueryParams, updateQueryParam } = useQueryParams()
  const find = (setting: AccessSetting) =>
    getSearchQueryStringValue(setting) || (localStorage.getItem(STORAGE_KEYS[setting]) ?? '')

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
      localStorage.setItem(STORAGE_KEYS[setting], value)
      write(setting, value)
    },
  }
}

export type AccessFilter = ReturnType<typeof useAccessFilter>

const isChannelType = (type: string): type is 'distribution' | 'playtest' =>
  type === 'distribution' || type === 'playtest'

/** What the backend is asked. Archived channels come beside the others, never alone. */
export const toQuestion = ({ type, archive, sort, search }: AccessFilter) => ({
  ...(isChannelType(type) && { type }),
  ...(archive === '' && { archived: false }),
  ...(sort && { sortBy: sort }),
  ...(search && { search }),
  withGroup: true,
  withViewer: true,
  public: false,
})
