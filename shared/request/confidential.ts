import { HIDDEN_VALUE } from '../core/codec.ts'
import type { Codec, Mismatch } from '../core/codec.ts'

/**
 * Marks records that hold tokens, keys, passwords or signed addresses. Mismatch reports end up in errors and logs. For
 * these records they name only the places, even inside lists and other records.
 */
export function confidential<C extends Codec<unknown>>(codec: C): C {
  const explain: Codec<unknown>['explain'] = (value, path, found) => {
    const inside: Mismatch[] = []
    codec.explain(value, path, inside)
    for (const mismatch of inside) found.push({ value: HIDDEN_VALUE, path: mismatch.path })
  }
  return { ...codec, explain, isConfidential: true }
}
