import { number, record } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

/**
 * Both fields count units of 64 KiB. `checked` can end slightly above `total`, because `total` ignores incomplete
 * units.
 */
export const VerificationStatusUpdateCodec = record(
  { checked: number, total: number },
  'VerificationStatusUpdate',
)
export type VerificationStatusUpdate = TypeOf<typeof VerificationStatusUpdateCodec>
