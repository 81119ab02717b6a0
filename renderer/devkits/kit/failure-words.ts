import { anyRecord, decode } from '../../../shared/core/codec.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { rightOrNull } from '../../../shared/core/result.ts'

/** Returns what a tool has printed about its failure, or why it did not start. Empty if there is no text. */
export function findFailureWords({ load: { data } }: ErrorRecord): string {
  if (typeof data === 'string') return data
  const { stderr, message } = rightOrNull(decode(anyRecord, data)) ?? {}
  const words = stderr || message
  return typeof words === 'string' ? words.trim() : ''
}
