import type { Backend } from '../../http/backend.ts'
import type { SampleBuild } from '../../world/builders.ts'

/** Without these symbols, the stack of a crash would have no function names. */
export function addSymbols({ storage }: Backend, { id, row }: SampleBuild): void {
  row.pdb_size = 3 * 1024 * 1024
  storage.put(`symbols/${id}/symbols.zip`, `The symbols of ${row.build_name}`)
}
