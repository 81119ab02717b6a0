/** Only these may leave the page for the system's browser; any other scheme could start a program. */
export function isWebAddress(url: string): boolean {
  return /^https?:\/\//i.test(url)
}
