/** Sets up the programs that replace the maker's and the vendors' tools, which are not part of this project. */
import { cp, mkdir } from 'node:fs/promises'
import path from 'node:path'

import { placeDevkits } from '../test/tools/devkits/place-devkits.ts'
import { placeDiffer } from '../test/tools/differ/place-differ.ts'
import { placeNimbrelCLI } from '../test/tools/nimbrel-cli/place-nimbrel-cli.ts'

const cache = path.join(import.meta.dirname, '../.cache')

/** Tells a hub on the sample studio where these programs are. */
export interface StandIns {
  buildVars: Record<string, string>
  env: Record<string, string>
}

export async function placeStandIns({ hasDevkits = true } = {}): Promise<StandIns> {
  const libsDir = path.join(cache, 'libs')
  const none: StandIns = { buildVars: {}, env: {} }
  // Created first, because all of the following write into it at the same time.
  await mkdir(libsDir, { recursive: true })
  const [devkits] = await Promise.all([
    hasDevkits ? placeDevkits(path.join(cache, 'devkits'), libsDir) : none,
    placeDiffer(libsDir),
    placeNimbrelCLI(libsDir),
    // The project's own files belong there, too.
    cp(path.join(import.meta.dirname, '../libs'), libsDir, { recursive: true }),
  ])
  return { buildVars: { LIBS_DIR: libsDir, ...devkits.buildVars }, env: devkits.env }
}
