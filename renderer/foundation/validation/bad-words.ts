import type { NameOf } from '../../../shared/core/enum.ts'
import { badWordsByLanguage } from './bad-words-data.ts'
import type { ValidateBadWordsErrorType } from './error-types.ts'

interface BadWordsOptions {
  isRequired?: boolean
  /** One language, several, or "*" for all. A language without a list allows every text. */
  languageCode?: string | readonly string[]
  /** "contain" also finds a word within a longer one. */
  matchingMode?: 'contain' | 'exact'
}

/** The text itself, and versions of it without the usual disguises. */
const readingsOf = (text: string): string[] =>
  [
    text,
    // Removes punctuation between letters, and repeated letters.
    text.replace(/[^\w\s]|(.)(?=\1)/gis, ''),
    text.replace(/[^A-Za-z0-9 :]/g, ''),
  ].map((reading) => reading.toLowerCase())

function chooseLists(languageCode: string | readonly string[]): (readonly string[])[] {
  if (languageCode === '*') return [...badWordsByLanguage.values()]
  const codes = typeof languageCode === 'string' ? [languageCode] : languageCode
  return codes.map((code) => badWordsByLanguage.get(code) ?? [])
}

export function validateBadWords(
  text: string,
  { isRequired = true, languageCode = 'en', matchingMode = 'contain' }: BadWordsOptions = {},
): NameOf<typeof ValidateBadWordsErrorType> | null {
  if (text === '' && isRequired) return 'empty'
  const readings = readingsOf(text)
  const isFound = (word: string) =>
    readings.some((reading) => (matchingMode === 'exact' ? reading === word : reading.includes(word)))
  return chooseLists(languageCode).some((words) => words.some(isFound)) ? 'containsBadWords' : null
}
