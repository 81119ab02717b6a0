import { trusted } from '../core/codec.ts'
import type { ErrorRecord } from '../core/errors.ts'
import type { Result } from '../core/result.ts'

/** The reply of a request that runs one of the vendors' tools. It is null if the tools are missing. */
export const toolAnswer = <Sign extends string, Value = null>() =>
  trusted<Result<ErrorRecord<Sign>, Value> | null>()
