/** Changes that the form makes to a member's settings for a track. */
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
/** Upper limits of a 12-hour clock whose hours start at 0. */
const BELOW = { timeHour: 12, timeMinute: 60 }

type TimeChange = Partial<Omit<DailyTime, 'delayTime'>>

/** Null if the text is not a valid time. */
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

/** Also draws a new random delay, so that the machines of a studio do not all start at the same moment. */
export function changeTime(wish: TrackAutomation, change: TimeChange, random = Math.random): TrackAutomation {
  const read = readTime(change)
  if (!wish.timeDownload || !read) return wish
  const delayTime = String(Math.floor(random() * (LONGEST_DELAY_MINUTES + 1)))
  return { ...wish, timeDownload: { ...wish.timeDownload, ...read, delayTime } }
}
