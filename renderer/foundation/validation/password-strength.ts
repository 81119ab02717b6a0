/**
 * Judges how soon a guesser would find a password. Guessers try common words, runs of the keyboard and years
 * before anything else, so the cheapest way to put the text together from those and from single characters
 * tells its worth.
 */
import { commonWords } from './common-words.ts'

/** The score from which a password counts as strong. */
export const STRONG_ENOUGH = 3

/** What must be exceeded for the scores from 1 on, in powers of ten of guesses. */
const SCORE_THRESHOLDS = [3, 6, 8, 10]

/** Each also as powers of ten. */
const COST = { character: 1, piece: 0.5, year: 1.7, run: 1, capital: 0.3, capitals: 1, disguise: 0.3 }

/** Beyond this length nothing changes the score, and a pasted page must not stall the field. */
const LONGEST_JUDGED = 64
const LONGEST_WORD = 12

const RUNS = [
  'abcdefghijklmnopqrstuvwxyz',
  '01234567890',
  'qwertyuiop',
  'asdfghjkl',
  'zxcvbnm',
  'qwertzuiop',
  'azertyuiop',
  '1qaz2wsx3edc4rfv',
  '!@#$%^&*()',
]
const allRuns = [...RUNS, ...RUNS.map((run) => run.split('').reverse().join(''))]

const plainLetters = new Map(
  Object.entries({ 0: 'o', 1: 'i', 3: 'e', 4: 'a', 5: 's', 7: 't', '@': 'a', $: 's' }),
)
const undisguise = (text: string) => text.replace(/[013457@$]/g, (sign) => plainLetters.get(sign) ?? sign)

const rankOf = new Map(commonWords.map((word, index) => [word, index + 1]))

function costOfCase(word: string): number {
  if (!/[A-Z]/.test(word)) return 0
  return /[A-Z]/.test(word.slice(1)) ? COST.capitals : COST.capital
}

function costOfWord(piece: string): number {
  const lower = piece.toLowerCase()
  const plain = undisguise(lower)
  const rank = rankOf.get(lower) ?? rankOf.get(plain)
  if (rank === undefined) return Infinity
  return Math.log10(rank) + costOfCase(piece) + (rankOf.has(lower) ? 0 : COST.disguise)
}

function costOfPattern(piece: string): number {
  const lower = piece.toLowerCase()
  const isRun = /^(.)\1+$/su.test(lower) || allRuns.some((run) => run.includes(lower))
  if (isRun) return COST.run + Math.log10(piece.length)
  return /^(?:19|20)\d\d$/.test(piece) ? COST.year : Infinity
}

const costOfPiece = (piece: string) => COST.piece + Math.min(costOfWord(piece), costOfPattern(piece))

/** From 0, weakest, to 4. */
export function estimatePasswordStrength(password: string): number {
  const text = password.slice(0, LONGEST_JUDGED)
  const cheapest = [0]
  for (let end = 1; end <= text.length; end++) {
    let cost = cheapest[end - 1]! + COST.character
    for (let start = Math.max(0, end - LONGEST_WORD); start <= end - 3; start++) {
      cost = Math.min(cost, cheapest[start]! + costOfPiece(text.slice(start, end)))
    }
    cheapest.push(cost)
  }
  return SCORE_THRESHOLDS.filter((threshold) => cheapest.at(-1)! >= threshold).length
}
