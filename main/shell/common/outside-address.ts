/** Only web pages and letters may leave the page for the system's programs; any other scheme could start one. */
export function isOutsideAddress(url: string): boolean {
  return /^(https?:\/\/|mailto:)/i.test(url)
}
