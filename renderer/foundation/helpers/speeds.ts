/** Bytes per second in one of each unit. A bit is an eighth of a byte. */
const bytesPerUnit = new Map([
  ['B/s', 1],
  ['KB/s', 1024],
  ['MB/s', 1024 ** 2],
  ['GB/s', 1024 ** 3],
  ['bps', 1 / 8],
  ['Kbps', 1024 / 8],
  ['Mbps', 1024 ** 2 / 8],
  ['Gbps', 1024 ** 3 / 8],
])

/** Converts to bytes per second. An unknown unit counts as bytes per second. */
export const convertToBps = (value: number, unit: string): number => value * (bytesPerUnit.get(unit) ?? 1)
