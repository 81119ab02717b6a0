/** The channels that a member can discover, filtered by the page's address. */
import { useLocation } from 'react-router'

import { fetchChannelList } from '../../../shared/api/channels/operations.ts'
import type { ChannelFilter } from '../../../shared/api/channels/operations.ts'
import { endlessList, retried } from '../../foundation/backend/backend.ts'
import type { GameKey } from '../../foundation/backend/backend.ts'
import { keptTextHere } from '../../foundation/hooks/hooks.ts'
import { growingPage } from './growing-page.ts'

export const CHANNEL_FILTER_LOCAL_STORAGE_KEY = 'discovery.channelFilter'
export const SORT_FILTER_LOCAL_STORAGE_KEY = 'discovery.sortFilter'
export const STATUS_FILTER_LOCAL_STORAGE_KEY = 'discovery.statusFilter'

const keptType = keptTextHere(CHANNEL_FILTER_LOCAL_STORAGE_KEY)
const keptSort = keptTextHere(SORT_FILTER_LOCAL_STORAGE_KEY)
const keptStatus = keptTextHere(STATUS_FILTER_LOCAL_STORAGE_KEY)

export const channelFilterHelper = { getChannelFilter: keptType.get, setChannelFilter: keptType.set }
export const sortFilterHelper = { getSortFilter: keptSort.get, setSortFilter: keptSort.set }
export const statusFilterHelper = { getStatusFilter: keptStatus.get, setStatusFilter: keptStatus.set }

export interface DiscoveryFilters {
  /** A channel type, or "all". */
  type: string
  sort: string
  /** Separated by commas if there are several. */
  status: string
  search: string
}

function readAddress(address: string, others?: DiscoveryFilters): DiscoveryFilters {
  const query = new URLSearchParams(address)
  const find = (name: keyof DiscoveryFilters) => query.get(name) ?? others?.[name] ?? ''
  return { type: find('type'), sort: find('sort'), status: find('status'), search: find('search') }
}

/** Filters missing in the address keep the values that the member chose last. */
export const readDiscoveryFilters = (address: string): DiscoveryFilters =>
  readAddress(address, {
    type: channelFilterHelper.getChannelFilter(),
    sort: sortFilterHelper.getSortFilter(),
    status: statusFilterHelper.getStatusFilter(),
    search: '',
  })

type Filter = Pick<ChannelFilter, 'archived' | 'search' | 'sortBy' | 'status' | 'type'>

/** The service has a separate parameter for "archived", and then accepts no other status. */
function toFilter({ status, search, type, sort }: DiscoveryFilters): Filter {
  const isArchivedWanted = status.split(',').includes('archived')
  return {
    archived: isArchivedWanted,
    ...(search && { search }),
    ...(status && { status: isArchivedWanted ? '' : status }),
    ...((type === 'distribution' || type === 'playtest') && { type }),
    ...(sort && { sortBy: sort }),
  }
}

const useChannelPages = endlessList('fetchDiscovers', retried(fetchChannelList), ({ id }) => id, {
  keepsRows: true,
})

/** The query key of the Discover page's list. */
export const discoveredKey = useChannelPages.key

/** Loads nothing until the page has written its filters into the address. */
export function useDiscoverChannelPages(game: GameKey) {
  const { search: address } = useLocation()
  return useChannelPages({ ...game, ...toFilter(readDiscoveryFilters(address)), enabled: address !== '' })
}

const useFoundChannels = growingPage(retried(fetchChannelList), ({ id }) => id)

/** The same list for components that load it themselves. Only the address counts, and not the stored filters. */
export function useDiscoverChannels(given?: Parameters<typeof useFoundChannels>[0]) {
  const { fetchData, fetchNext, ...state } = useFoundChannels(given)
  const { status, archived, ...filter } = toFilter(readAddress(useLocation().search))
  const ofAnyStatus = status === undefined ? {} : { archived }
  const question = (game: GameKey) => ({ ...game, ...filter, ...ofAnyStatus, offset: 0, limit: 20 })
  return {
    ...state,
    fetchData: (game: GameKey, asking?: Parameters<typeof fetchData>[1]) => fetchData(question(game), asking),
    fetchNext: (game: GameKey) => fetchNext(question(game)),
  }
}
