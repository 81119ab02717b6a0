import { trusted } from '../core/codec.ts'
import type { ErrorRecord } from '../core/errors.ts'
import type { Result } from '../core/result.ts'

/** What a request that runs one of a vendor's tools answers: null where the tools are missing. */
export const toolAnswer = <Sign extends string, Value = null>() =>
  trusted<Result<ErrorRecord<Sign>, Value> | null>()
