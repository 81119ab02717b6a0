import { useEffect } from 'react'

import { reportTo } from '../../foundation/logging/page-logger.ts'
import { smartBuildManagerProxy } from '../../foundation/proxies/proxies.ts'

/** From now on the cache of the maker's tool is kept within the member's limit, at the time that they have set. */
export function CachePurge(): null {
  useEffect(() => {
    smartBuildManagerProxy.initiateMaximumSchedulerManagement(null).catch(reportTo('[CachePurge]'))
  }, [])
  return null
}
