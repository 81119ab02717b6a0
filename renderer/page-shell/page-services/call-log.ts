import { useEffect } from 'react'

import { ExtendedFetchErrorsHelper, isAbort, loggableFailure } from '../../../shared/request/failures.ts'
import type { FetchErrors } from '../../../shared/request/failures.ts'
import { fetchGuardEvents } from '../../../shared/request/guards.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { fetchLongLogger, networkErrorLogger } from '../../foundation/logging/page-logger.ts'

/** Not logged, because expired tokens and missing things are normal. */
const USUAL = [StatusCodes.UNAUTHORIZED, StatusCodes.NOT_FOUND]

function logFailure(failure: FetchErrors): void {
  const isUsual = USUAL.some((code) => ExtendedFetchErrorsHelper.matchHTTPError(failure, code))
  if (isUsual || isAbort(failure)) return
  const { kind, load } = loggableFailure(failure)
  networkErrorLogger({ kind, ...load })
}

/** Logs failed and slow backend calls for support. */
export function useNetworkError(): void {
  useEffect(() => {
    const stops = [
      fetchGuardEvents.subscribe('error', logFailure),
      fetchGuardEvents.subscribe('fetchLong', fetchLongLogger),
    ]
    return () => stops.forEach((stop) => stop())
  }, [])
}
