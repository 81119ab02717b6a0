import { useEffect } from 'react'

import { reportTo } from '../../foundation/logging/page-logger.ts'
import { smartBuildManagerProxy } from '../../foundation/proxies/proxies.ts'

/** Starts the schedule that keeps the cache of the maker's tool within the member's limit. */
export function CachePurge(): null {
  useEffect(() => {
    smartBuildManagerProxy.initiateMaximumSchedulerManagement(null).catch(reportTo('[CachePurge]'))
  }, [])
  return null
}
