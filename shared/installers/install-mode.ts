import { literal, oneOf, record, trusted, union } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import type { DiffCacheCodec } from '../api/build-info/records.ts'

export const InstallModeCodec = union(
  // The download manager checks the diff cache itself, since it answers a bad one with a failure of its own.
  record({ t: literal('WITHDIFFCACHE'), diff: trusted<TypeOf<typeof DiffCacheCodec>>('DiffCache') }),
  // "REMOVEBROKEN" has no handling of its own: it behaves like "LOCALDIFFCACHE".
  record({ t: oneOf('LOCALDIFFCACHE', 'CLEANINSTALL', 'REMOVEBROKEN') }),
)
export type InstallMode = TypeOf<typeof InstallModeCodec>
