import { left, right } from './result.ts'
import type { Result } from './result.ts'

export interface VersionOrder {
  higher: boolean
  lower: boolean
  equal: boolean
}

/** Compares the parts as numbers. Parts that are not numbers are ignored. */
function compare(a: string, b: string): Result<{ error: true }, VersionOrder> {
  const partsOfA = a.split('.')
  const partsOfB = b.split('.')
  if (partsOfA.length !== partsOfB.length) return left({ error: true })
  for (const [at, part] of partsOfA.entries()) {
    const difference = Number(part) - Number(partsOfB[at])
    if (difference < 0) return right({ higher: false, lower: true, equal: false })
    if (difference > 0) return right({ higher: true, lower: false, equal: false })
  }
  return right({ higher: false, lower: false, equal: true })
}

export const DotSeparatedVersion = { compare }
