import { expect, test } from 'vitest'

import type { NotificationConsole } from '../../shared/devkits/notices/records.ts'
import { countNewActivities, newestFirst } from './entries.ts'
import type { Activity } from './entries.ts'

const noon = Date.parse('2026-03-01T12:00:00.000Z')
const minute = 60_000

test('the newest entry comes first, and the last copy of a duplicate wins', () => {
  const told = [
    { id: 'a', timestamp: 1, told: 'live' },
    { id: 'b', timestamp: 3, told: 'live' },
    { id: 'c', timestamp: 1, told: 'live' },
    { id: 'a', timestamp: 1, told: 'history' },
  ]
  expect(newestFirst(told).map(({ id, told: by }) => `${id} ${by}`)).toEqual([
    'b live',
    'a history',
    'c live',
  ])
})

test('deploys are new until they are read, everything else until the panel has been opened', () => {
  const playtest = (timestamp: number): Activity => ({
    type: 'playtest',
    id: String(timestamp),
    timestamp,
    event: 'playtest-started',
    channelId: 'channel',
    channelName: 'Boss fight',
    isPrivate: false,
    startTime: null,
  })
  const deploy = (isRead: boolean): NotificationConsole => ({
    type: 'deployment_completed',
    id: `deploy ${isRead}`,
    timestamp: noon - minute,
    isRead,
    trackId: 'track',
    payload: [],
    devkitDevice: { type: 'device', id: 'left' },
  })
  const activities = [playtest(noon - minute), playtest(noon + minute), deploy(false), deploy(true)]
  expect(countNewActivities(activities, new Date(noon).toISOString())).toBe(2)
  expect(countNewActivities(activities)).toBe(3)
})
