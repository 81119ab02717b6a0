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

/** They stand in the address, so that the member can go back to the list before. The machine remembers the last ones. */
export function useDiscoveryFilters() {
  const { search: address, key: visit } = useLocation()
  const navigate = useNavigateFromHere()
  const filters = readDiscoveryFilters(address)
  const isReady = address !== ''

  // A second choice may come before the router has drawn the address of the first one.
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
  // The address of another visit may come before React has drawn the filters in that of the last one.
  useEffect(() => {
    if (!isReady) begin()
  }, [isReady, visit])

  const change: ChangeFilters = (choose) => open(choose(latest.current))
  return { filters, change, isReady }
}
