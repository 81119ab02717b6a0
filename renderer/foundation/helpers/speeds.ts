/** To bytes per second. Bits come in eighths. */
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

/** A speed in bytes per second; an unknown unit counts as that already. */
export const convertToBps = (value: number, unit: string): number => value * (bytesPerUnit.get(unit) ?? 1)
