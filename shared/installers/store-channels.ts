/** What every store of the main process offers the page: its operations, and word of every change. */
import { endpoint, publication } from '../bridge/channels.ts'
import { anything, boolean, list, nothing, nullable, optional, record } from '../core/codec.ts'
import type { Codec, RecordOf } from '../core/codec.ts'

type Fields = Record<string, Codec<unknown>>
type RecordCodec<F extends Fields> = Codec<RecordOf<F>> & { fields: F }

/** A record's key with any of its other fields. */
export type ChangeOf<T, K extends keyof T> = Partial<T> & Pick<T, K>

function changeOf<F extends Fields, K extends string & keyof F & keyof RecordOf<F>>(
  { name, fields }: RecordCodec<F>,
  key: K,
): Codec<ChangeOf<RecordOf<F>, K>> {
  const optionalFields = Object.entries(fields).map(([field, codec]) => [field, optional(codec)])
  return record(
    { ...Object.fromEntries(optionalFields), [key]: fields[key]! },
    `Partial<${name}>`,
  ) as unknown as Codec<ChangeOf<RecordOf<F>, K>>
}

/**
 * The lines of a store's channel table. Records are checked here, before they reach the store: a single bad one would
 * make its whole file unusable at the next start. `onChange` carries no record: a page reads again what it needs.
 */
export function recordStoreLines<F extends Fields, K extends string & keyof F & keyof RecordOf<F>>(
  codec: RecordCodec<F>,
  key: K,
) {
  const keyCodec = codec.fields[key] as unknown as Codec<RecordOf<F>[K]>
  return {
    add: endpoint(codec as Codec<RecordOf<F>>, boolean),
    update: endpoint(changeOf(codec, key), nullable(codec as Codec<RecordOf<F>>)),
    remove: endpoint(keyCodec, nullable(codec as Codec<RecordOf<F>>)),
    getAll: endpoint(anything, list(codec as Codec<RecordOf<F>>)),
    onChange: publication(nothing),
  }
}
