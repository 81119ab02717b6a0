/** What the fields of the form change in a member's wish for a track. */
import type { DailyTime, TrackAutomation } from './track-wishes.ts'

export const makeWish = (platformName: string): TrackAutomation => ({
  platformName,
  autoDownload: true,
  autoPlay: false,
  launchArgument: null,
  autoDeploy: false,
  devkitAddress: null,
  devkitName: null,
})

const MIDNIGHT: DailyTime = { timeHour: '00', timeMinute: '00', timePeriod: 'AM', delayTime: '0' }

export const atOnce = ({ timeDownload: _time, ...wish }: TrackAutomation): TrackAutomation => wish
export const onceADay = (wish: TrackAutomation): TrackAutomation => ({ ...wish, timeDownload: MIDNIGHT })

const LONGEST_DELAY_MINUTES = 10
/** Of a 12-hour clock, whose first hour is 0. */
const BELOW = { timeHour: 12, timeMinute: 60 }

type TimeChange = Partial<Omit<DailyTime, 'delayTime'>>

/** Null for what is no time of the day. */
function readTime(change: TimeChange): TimeChange | null {
  const read: TimeChange = { ...change }
  for (const part of ['timeHour', 'timeMinute'] as const) {
    const typed = change[part]
    if (typed === undefined) continue
    const value = Number(typed)
    if (!Number.isInteger(value) || value < 0 || value >= BELOW[part]) return null
    read[part] = String(value)
  }
  return read
}

/** Not every machine of a studio begins at the same moment, so each time gets a delay of its own. */
export function changeTime(wish: TrackAutomation, change: TimeChange, random = Math.random): TrackAutomation {
  const read = readTime(change)
  if (!wish.timeDownload || !read) return wish
  const delayTime = String(Math.floor(random() * (LONGEST_DELAY_MINUTES + 1)))
  return { ...wish, timeDownload: { ...wish.timeDownload, ...read, delayTime } }
}
