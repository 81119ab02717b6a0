import { literal, oneOf, record, trusted, union } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import type { DiffCacheCodec } from '../api/build-info/records.ts'

export const InstallModeCodec = union(
  // Not checked here, because the download manager returns its own error for an invalid diff cache.
  record({ t: literal('WITHDIFFCACHE'), diff: trusted<TypeOf<typeof DiffCacheCodec>>('DiffCache') }),
  // "REMOVEBROKEN" behaves like "LOCALDIFFCACHE".
  record({ t: oneOf('LOCALDIFFCACHE', 'CLEANINSTALL', 'REMOVEBROKEN') }),
)
export type InstallMode = TypeOf<typeof InstallModeCodec>
