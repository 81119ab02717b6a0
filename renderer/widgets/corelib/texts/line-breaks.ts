/**
 * Breaks a text after each run of at most that many characters that ends with a word. A run never starts with a
 * blank, and a word longer than a line stays whole.
 */
export const breakAtWords = (text: string, length: number): string =>
  text.replace(new RegExp(`(?!\\s|$).{1,${length}}\\b`, 'g'), '$&\n')

/** Breaks a text after every so many characters of a line. */
export const breakAtLength = (text: string, length: number): string =>
  text.replace(new RegExp(`.{${length}}(?!\\n)`, 'g'), '$&\n')
