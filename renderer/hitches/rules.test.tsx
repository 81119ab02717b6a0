import { expect, test } from 'vitest'

import { render } from '../widgets/testing.tsx'
import { deriveSessionStatus, formatDuration, judgeFps } from './rules.ts'
import { SessionStatusBadge } from './session-status-badge.tsx'

test.each([
  [-1, '0m 00s'],
  [Number.NaN, '0m 00s'],
  [59.9, '0m 59s'],
  [65, '1m 05s'],
  [3600, '1h 00m 00s'],
  [3725.9, '1h 02m 05s'],
  [90_061, '25h 01m 01s'],
])('%s seconds are shown as %s', (seconds, text) => expect(formatDuration(seconds)).toBe(text))

test.each([
  [19.9, 'critical'],
  [20, 'warning'],
  [29.99, 'warning'],
  [30, 'normal'],
])('%s FPS counts as %s', (fps, severity) => expect(judgeFps(fps)).toBe(severity))

test.each([
  [{ has_crash: true, hitch_count: 5 }, 'Crashed'],
  [{ has_crash: false, hitch_count: 5 }, '5 FPS Drops'],
  [{ has_crash: false, hitch_count: 0 }, 'Clean'],
])('a session with %j has the status "%s"', (session, text) => {
  const status = deriveSessionStatus(session)
  render(<SessionStatusBadge status={status} hitchCount={session.hitch_count} />)
  expect(document.body.textContent).toContain(text)
})
