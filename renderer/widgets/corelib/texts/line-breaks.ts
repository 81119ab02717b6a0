/**
 * Breaks a text into lines of at most `length` characters, at the ends of words. Lines do not begin with a space, and
 * a word that is longer than a line is not broken.
 */
export const breakAtWords = (text: string, length: number): string =>
  text.replace(new RegExp(`(?!\\s|$).{1,${length}}\\b`, 'g'), '$&\n')

/** Breaks a text after every `length` characters. */
export const breakAtLength = (text: string, length: number): string =>
  text.replace(new RegExp(`.{${length}}(?!\\n)`, 'g'), '$&\n')
