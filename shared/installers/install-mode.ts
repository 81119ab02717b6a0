import { Enum } from '../core/enum.ts'
import { literal, oneOf, record, trusted, union } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import type { DiffCacheCodec } from '../api/build-info/records.ts'

/** "REMOVEBROKEN" has no handling of its own: it behaves like "LOCALDIFFCACHE". */
export const InstallModeEnum = Enum('LOCALDIFFCACHE', 'WITHDIFFCACHE', 'CLEANINSTALL', 'REMOVEBROKEN')

export const InstallModeCodec = union(
  // The download manager checks the diff cache itself, since it answers a bad one with a failure of its own.
  record({ t: literal('WITHDIFFCACHE'), diff: trusted<TypeOf<typeof DiffCacheCodec>>('DiffCache') }),
  record({ t: oneOf('LOCALDIFFCACHE', 'CLEANINSTALL', 'REMOVEBROKEN') }),
)
export type InstallMode = TypeOf<typeof InstallModeCodec>
