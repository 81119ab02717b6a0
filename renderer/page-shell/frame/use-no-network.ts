import { useEffect, useState } from 'react'

import { APIParamCallEvents } from '../../../shared/request/api-param-call.ts'

/** True from the first call that found no network, until the page is loaded again. */
export function useNoNetwork(): boolean {
  const [hasNoNetwork, setHasNoNetwork] = useState(false)
  useEffect(() => APIParamCallEvents.subscribe('noNetwork', () => setHasNoNetwork(true)), [])
  return hasNoNetwork
}
