import { number, record } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

/** Both count pieces of 64 KiB. `checked` can end a little above `total`, which leaves out what is smaller. */
export const VerificationStatusUpdateCodec = record(
  { checked: number, total: number },
  'VerificationStatusUpdate',
)
export type VerificationStatusUpdate = TypeOf<typeof VerificationStatusUpdateCodec>
