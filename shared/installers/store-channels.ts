/** The channels that give the page access to a store of the main process. */
import { endpoint, publication } from '../bridge/channels.ts'
import { anything, boolean, list, nothing, nullable, optional, record } from '../core/codec.ts'
import type { Codec, RecordOf } from '../core/codec.ts'

type Fields = Record<string, Codec<unknown>>
type RecordCodec<F extends Fields> = Codec<RecordOf<F>> & { fields: F }

/** The key of a record and the fields to change. */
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
 * The entries for a store's channel table. Records are checked before they reach the store, because one invalid record
 * would make the whole file unreadable at the next start. `onChange` only says that something has changed. The page
 * then fetches what it needs.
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
