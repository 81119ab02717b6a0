/** Only web and mail addresses may be opened outside the hub. Any other scheme could start a program. */
export function isOutsideAddress(url: string): boolean {
  return /^(https?:\/\/|mailto:)/i.test(url)
}
