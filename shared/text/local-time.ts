const digits = (value: number, length = 2) => String(value).padStart(length, '0')

/** The parts of the local time, padded with zeros. */
export function localParts(at: number) {
  const date = new Date(at)
  return {
    year: digits(date.getFullYear(), 4),
    month: digits(date.getMonth() + 1),
    day: digits(date.getDate()),
    hour: digits(date.getHours()),
    minute: digits(date.getMinutes()),
    second: digits(date.getSeconds()),
    ms: digits(date.getMilliseconds(), 3),
  }
}

/** The local UTC offset, such as +07:00. */
function formatTimezoneOffset(at: number): string {
  const minutes = -new Date(at).getTimezoneOffset()
  const distance = Math.abs(minutes)
  return `${minutes < 0 ? '-' : '+'}${digits(Math.floor(distance / 60))}:${digits(distance % 60)}`
}

/** The local time as log lines show it: 2025-03-07 14:05:09.047 (+07:00). */
export function getCurrentTimestamp(at = Date.now()): string {
  const { year, month, day, hour, minute, second, ms } = localParts(at)
  return `${year}-${month}-${day} ${hour}:${minute}:${second}.${ms} (${formatTimezoneOffset(at)})`
}
