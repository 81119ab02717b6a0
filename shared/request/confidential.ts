import { HIDDEN_VALUE } from '../core/codec.ts'
import type { Codec, Mismatch } from '../core/codec.ts'

/**
 * For records that hold tokens, keys, passwords or signed addresses. Reports of mismatches reach failures and
 * logs, so those of such a record tell the places and no value. Holds inside lists and other records too.
 */
export function confidential<C extends Codec<unknown>>(codec: C): C {
  const explain: Codec<unknown>['explain'] = (value, path, found) => {
    const inside: Mismatch[] = []
    codec.explain(value, path, inside)
    for (const mismatch of inside) found.push({ value: HIDDEN_VALUE, path: mismatch.path })
  }
  return { ...codec, explain, isConfidential: true }
}
