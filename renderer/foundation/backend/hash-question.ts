import { isRecord } from '../../../shared/core/codec.ts'

const byName = ([a]: [string, unknown], [b]: [string, unknown]) => (a < b ? -1 : 1)

function inOneForm(_name: string, value: unknown): unknown {
  // JSON.stringify turns every Set into {}, so a changed filter would look like the old one.
  if (value instanceof Set) return [...value]
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).toSorted(byName))
}

/** Equal questions give the same text, whatever the order of their fields. */
export const hashQuestion = (question: unknown): string => JSON.stringify([question], inOneForm)
