const MINUTE = 60
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/** Splits a duration into whole days, hours, minutes and seconds. */
export function splitSeconds(seconds: number) {
  return {
    day: Math.floor(seconds / DAY),
    hour: Math.floor((seconds % DAY) / HOUR),
    minute: Math.floor((seconds % HOUR) / MINUTE),
    second: Math.floor(seconds % MINUTE),
  }
}

/** The time left, as its first part that is not zero and the next one: "2d, 5h", "3m, 0s", "59s". */
export function calculateRemainingTime(total: number, done: number, speedPerSecond: number): string {
  const seconds = (total - done) / speedPerSecond
  if (!(speedPerSecond > 0) || !(seconds >= 1)) return '0'
  const { day, hour, minute, second } = splitSeconds(seconds)
  const parts = [`${day}d`, `${hour}h`, `${minute}m`, `${second}s`]
  const first = [day, hour, minute, second].findIndex((count) => count > 0)
  return parts.slice(first, first + 2).join(', ')
}

/** 185 gives "0h3m5s". */
export function formatNumberToDuration(seconds: number): string {
  const { day, hour, minute, second } = splitSeconds(seconds)
  return `${day * 24 + hour}h${minute}m${second}s`
}

function readDuration(text: string): [hours: string, minutes: string, seconds: string] {
  const [, hours = '0', minutes = '0', seconds = '0'] = /^(?:(\d+)h)?(?:(\d+)m)?(?:(\d+)s)?/.exec(text) ?? []
  return [hours, minutes, seconds]
}

/** Fills in the parts that the backend leaves out: "3m" gives "0h3m0s". */
export function normalizeDuration(text: string): string {
  const [hours, minutes, seconds] = readDuration(text)
  return `${hours}h${minutes}m${seconds}s`
}

/** "1h30m" gives "01:30:00". "90s" gives "00:00:90", not a minute and a half. */
export const formatDuration = (text: string): string =>
  readDuration(text)
    .map((part) => part.padStart(2, '0'))
    .join(':')
