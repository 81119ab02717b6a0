import { anyRecord, anything, literal, record } from './codec.ts'
import type { Codec } from './codec.ts'

/**
 * The form of all errors that are returned to other modules or sent between processes. To tell errors apart, check
 * only `load.sign`.
 */
export interface ErrorRecord<Sign extends string = string, Data = unknown> {
  readonly kind: 'error'
  readonly load: { readonly sign: Sign; readonly data: Data }
}

export interface ErrorKind<Sign extends string, Data> {
  readonly signature: Sign
  readonly codec: Codec<ErrorRecord<Sign, Data>>
  readonly make: (data: Data) => ErrorRecord<Sign, Data>
}

/**
 * Defines a kind of error. Example:
 *
 *   const SpawnerError = makeSerializableErrorCodec('SpawnerError', record({ message: text }))
 */
export function makeSerializableErrorCodec<const Sign extends string, Data>(
  sign: Sign,
  data: Codec<Data>,
): ErrorKind<Sign, Data> {
  return {
    signature: sign,
    codec: record(
      { kind: literal('error'), load: record({ sign: literal(sign), data }) },
      sign,
    ) as unknown as Codec<ErrorRecord<Sign, Data>>,
    make: (value) => ({ kind: 'error', load: { sign, data: value } }),
  }
}

/** For errors without data. `make` sets null, but in some stored records the field is missing. */
export const noData: Codec<null> = {
  name: 'null',
  is: (value): value is null => value === null || value === undefined,
  explain: (value, path, found) => found.push({ value, path }),
}

export const UnknownErrorKind = record({ kind: literal('error'), load: anything }, 'UnknownErrorKind')

export function isErrorRecord(value: unknown): value is ErrorRecord {
  return UnknownErrorKind.is(value) && anyRecord.is(value.load) && typeof value.load['sign'] === 'string'
}
