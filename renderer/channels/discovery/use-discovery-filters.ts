import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { useLocation } from 'react-router'

import {
  channelFilterHelper,
  readDiscoveryFilters,
  sortFilterHelper,
  statusFilterHelper,
} from '../../page-shell/data/discovery.ts'
import type { DiscoveryFilters } from '../../page-shell/data/discovery.ts'
import { useNavigateFromHere } from '../../page-shell/hooks/navigate-from-here.ts'
import { usualFilters } from './filters.ts'

export type ChangeFilters = (change: (filters: DiscoveryFilters) => DiscoveryFilters) => void

/**
 * Keeps the filters in the address, so that "back" restores the previous list. This machine stores the last ones for
 * the next visit.
 */
export function useDiscoveryFilters() {
  const { search: address, key: visit } = useLocation()
  const navigate = useNavigateFromHere()
  const filters = readDiscoveryFilters(address)
  const isReady = address !== ''

  // The member may choose again before the router has rendered the new address.
  const latest = useRef(filters)
  const follow = useEffectEvent(() => {
    latest.current = filters
  })
  useLayoutEffect(() => follow(), [address])

  function open(next: DiscoveryFilters, { replace = false } = {}): void {
    latest.current = next
    channelFilterHelper.setChannelFilter(next.type)
    sortFilterHelper.setSortFilter(next.sort)
    statusFilterHelper.setStatusFilter(next.status)
    navigate({ search: new URLSearchParams({ ...next }).toString() }, { replace })
  }

  const begin = useEffectEvent(() => {
    const { type, sort } = usualFilters
    open({ ...filters, type: filters.type || type, sort: filters.sort || sort }, { replace: true })
  })
  // Depends on the visit too: another address without filters may follow before React has rendered the filters of the
  // first one.
  useEffect(() => {
    if (!isReady) begin()
  }, [isReady, visit])

  const change: ChangeFilters = (choose) => open(choose(latest.current))
  return { filters, change, isReady }
}
