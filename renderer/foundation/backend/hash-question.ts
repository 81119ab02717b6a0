import { isRecord } from '../../../shared/core/codec.ts'

const byName = ([a]: [string, unknown], [b]: [string, unknown]) => (a < b ? -1 : 1)

function inOneForm(_name: string, value: unknown): unknown {
  // In plain JSON all sets look alike, and a changed filter would pass for the old one.
  if (value instanceof Set) return [...value]
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).toSorted(byName))
}

/** Questions with the same text are the same question. */
export const hashQuestion = (question: unknown): string => JSON.stringify([question], inOneForm)
