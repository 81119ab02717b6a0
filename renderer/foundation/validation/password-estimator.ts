/** The estimator with its dictionaries is large, so only a page with a password field loads this file. */
import { ZxcvbnFactory } from '@zxcvbn-ts/core'
import { adjacencyGraphs, dictionary as commonDictionary } from '@zxcvbn-ts/language-common'
import { dictionary as englishDictionary } from '@zxcvbn-ts/language-en'

/** Nobody types more, and a pasted page must not stall the field. */
const LONGEST_JUDGED = 64

const estimator = new ZxcvbnFactory({
  graphs: adjacencyGraphs,
  dictionary: { ...commonDictionary, ...englishDictionary },
  maxLength: LONGEST_JUDGED,
})

export const estimate = (password: string): number => estimator.check(password).score
