/**
 * A file of its own, because the estimator with its dictionaries is large: only pages with a password field load it.
 */
import { ZxcvbnFactory } from '@zxcvbn-ts/core'
import { adjacencyGraphs, dictionary as commonDictionary } from '@zxcvbn-ts/language-common'
import { dictionary as englishDictionary } from '@zxcvbn-ts/language-en'

/** Longer than any password that people type. A pasted page of text must not freeze the field. */
const LONGEST_JUDGED = 64

const estimator = new ZxcvbnFactory({
  graphs: adjacencyGraphs,
  dictionary: { ...commonDictionary, ...englishDictionary },
  maxLength: LONGEST_JUDGED,
})

export const estimate = (password: string): number => estimator.check(password).score
