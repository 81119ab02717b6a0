import { DAY_MS } from '../../../shared/core/clock.ts'
import { number } from '../../../shared/core/codec.ts'
import { useEffect } from 'react'

import { saveLastActiveTime } from '../../../shared/api/users/operations.ts'
import { isRight } from '../../../shared/core/result.ts'
import type { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { APIParamCall } from '../../../shared/request/api-param-call.ts'
import { useAPIAsyncParamContext } from '../bridge/api-async-param.tsx'
import { keptHere } from '../hooks/hooks.ts'

/** When the last report was sent, in milliseconds since 1970. */
export const LAST_ACTIVE_TIME_KEY = 'last-active-time'

const reportedAt = keptHere(LAST_ACTIVE_TIME_KEY, number, 0)
const isDue = (): boolean => Date.now() - reportedAt.get() >= DAY_MS

async function report(apiParam: APIAsyncParam, namespace: string): Promise<void> {
  const result = await APIParamCall.callWithRetry(apiParam, saveLastActiveTime, { namespace })
  if (isRight(result)) reportedAt.set(Date.now())
}

/** Reports to the backend once a day that the member uses the hub. A failed report is retried on the next mount. */
export function useLastActiveTimeReport(namespace: string): void {
  const apiParam = useAPIAsyncParamContext()
  useEffect(() => {
    if (namespace !== '' && isDue()) void report(apiParam, namespace)
    // Only on mount.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [])
}
