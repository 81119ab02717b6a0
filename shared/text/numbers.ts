const PREFIXES = ['', 'k', 'M', 'G', 'T', 'P', 'E', 'Z', 'Y']

/** From 1,000 on: two significant digits and a prefix (`1.0k`, `15k`). Below: one decimal. */
export function formatBigNumber(number: number | string): string {
  const value = Number(number)
  if (Math.abs(value) < 1000) return value.toFixed(1)
  const rounded = Number(value.toPrecision(2))
  const thousands = Math.min(Math.floor(Math.log10(Math.abs(rounded)) / 3 + 1e-9), PREFIXES.length - 1)
  const scaled = rounded / 1000 ** thousands
  return `${scaled.toFixed(Math.abs(scaled) < 10 ? 1 : 0)}${PREFIXES[thousands]}`
}

export function formatNumber(number: number, separator = ','): string {
  if (number > 999) return formatBigNumber(number)
  return String(number).replaceAll(/\B(?=(\d{3})+(?!\d))/g, separator)
}

/** With thousands separators: `12,345` */
export const formatCount = (count: number): string => count.toLocaleString('en')

/** Formats a fraction as a whole percentage: `42%`. */
export const formatShare = (share: number): string => `${Math.round(100 * share)}%`

/** Formats a duration, without parts that are 0: `1d1h1m1s`. */
export function formatSeconds(seconds: number): string {
  const parts: [number, string][] = [
    [Math.floor(seconds / 86_400), 'd'],
    [Math.floor((seconds % 86_400) / 3600), 'h'],
    [Math.floor((seconds % 3600) / 60), 'm'],
    [Math.floor(seconds % 60), 's'],
  ]
  return parts.map(([count, unit]) => (count > 0 ? `${count}${unit}` : '')).join('')
}
