/*
 * Shows a timestamp as relative time and draws it again each minute, since the text ages while the
 * props stay the same.
 */
import { useEffect, useReducer } from 'react'

import { repeat, systemClock } from '../../../shared/core/clock.ts'
import { formatDateFromNow } from './format.ts'

const MINUTE_MS = 60_000

/** How long ago something happened, updated every minute. */
export function TimeFromNow({ timestamp }: { timestamp: number }) {
  // The count itself is not used. Changing it is what makes React render again.
  const [, drawAgain] = useReducer((minutes: number) => minutes + 1, 0)
  useEffect(() => repeat(systemClock, MINUTE_MS, drawAgain), [])
  return <time dateTime={new Date(timestamp).toISOString()}>{formatDateFromNow(timestamp)}</time>
}
