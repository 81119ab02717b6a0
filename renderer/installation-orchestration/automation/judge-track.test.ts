import { expect, test } from 'vitest'

import { checkDailyTime } from './daily-time.ts'
import { judgeTrack } from './judge-track.ts'
import type { TrackFacts, Verdict } from './judge-track.ts'
import type { DailyTime } from './track-wishes.ts'

const at = (hour: number, minute: number) => new Date(2027, 0, 4, hour, minute)
const daily = (timeHour: string, timePeriod: 'AM' | 'PM', timeMinute = '0', delayTime = '0'): DailyTime => ({
  timeHour,
  timeMinute,
  timePeriod,
  delayTime,
})
const yesterday = new Date(2027, 0, 3, 12)

test.each<[DailyTime, now: Date, updated: Date, string]>([
  [daily('11', 'PM', '30', '4'), at(23, 33), yesterday, 'not yet'],
  [daily('11', 'PM', '30', '4'), at(23, 34), yesterday, 'now'],
  [daily('11', 'PM', '30', '4'), at(23, 50), at(23, 30), 'tomorrow'],
  [daily('0', 'AM'), at(0, 0), yesterday, 'now'],
  [daily('0', 'PM'), at(11, 59), yesterday, 'not yet'],
  // The delay ends with the hour at the latest.
  [daily('9', 'PM', '55', '10'), at(21, 59), yesterday, 'not yet'],
  [daily('9', 'PM', '55', '10'), at(22, 0), yesterday, 'now'],
  [daily('11', 'PM', '55', '10'), at(23, 57), yesterday, 'not yet'],
  [daily('11', 'PM', '55', '10'), at(23, 58), yesterday, 'now'],
])(
  'a daily update at %j, checked at %s for a track changed at %s, is due: %s',
  (time, now, trackUpdatedAt, expected) => {
    expect(checkDailyTime(time, { now, trackUpdatedAt })).toBe(expected)
  },
)

const settings = {
  autoUpdateDownloadChannel: true,
  autoUpdateDownloadAllGames: true,
  autoUpdateDownloadWhilePlaying: false,
}
const installed = { state: 'ready', canBeUpdated: true } as const
const paused = { installed: { ...installed, state: 'paused', canBeUpdated: false } } as const
const behind: TrackFacts = {
  isOfOpenGame: true,
  automation: null,
  updatedAt: yesterday,
  headBuildId: 'new',
  installedBuildId: 'old',
  installed,
  isLocked: false,
}
const onlyWished = { ...settings, autoUpdateDownloadChannel: false }
const everyNight = { autoDownload: true, timeDownload: daily('11', 'PM') }
const notUpdated = { ...everyNight, autoDownload: false }

test.each<[what: string, Partial<TrackFacts>, moment: object, Verdict]>([
  ['a track with a newer build', {}, {}, 'update'],
  ['a track that is up to date', { headBuildId: 'old', installed: null }, {}, { skip: 'up to date' }],
  ['a track without a build', { headBuildId: null }, {}, { skip: 'up to date' }],
  ['a track without settings', {}, { settings: onlyWished }, { skip: 'not wanted' }],
  [
    'a track with updates turned on',
    { automation: { autoDownload: true } },
    { settings: onlyWished },
    'update',
  ],
  ['a track with a time at night, at noon', { automation: everyNight }, {}, { skip: 'not yet' }],
  [
    'a track with updates turned off',
    { automation: notUpdated },
    { settings: onlyWished },
    { skip: 'not wanted' },
  ],
  ['the same, when updates are on for all tracks', { automation: notUpdated }, {}, 'update'],
  [
    'a track of another game',
    { isOfOpenGame: false },
    { settings: { ...settings, autoUpdateDownloadAllGames: false } },
    { skip: 'another game' },
  ],
  ['a track while a game runs', {}, { isGameRunning: true }, { skip: 'a game is running' }],
  ['a paused install with a newer build', paused, {}, 'resume'],
  ['an install that was paused later', paused, { mayResume: false }, { skip: 'busy' }],
  [
    'an install whose files are refused',
    { installed: { state: 'paused', canBeUpdated: true } },
    {},
    'update',
  ],
  ['a track whose drive is full', { isLocked: true }, {}, { skip: 'no space' }],
  [
    'a build on its way to a devkit',
    { installed: { ...installed, canBeUpdated: false } },
    {},
    { skip: 'busy' },
  ],
])('%s', (_what, facts, moment, verdict) => {
  const now = { now: at(12, 0), settings, isGameRunning: false, mayResume: true, ...moment }
  expect(judgeTrack({ ...behind, ...facts }, now)).toEqual(verdict)
})
