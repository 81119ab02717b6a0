/** Programs that stand in for those of the makers, which are no part of the project. */
import { cp, mkdir } from 'node:fs/promises'
import path from 'node:path'

import { placeDevkits } from '../test/tools/devkits/place-devkits.ts'
import { placeDiffer } from '../test/tools/differ/place-differ.ts'
import { placeNimbrelCLI } from '../test/tools/nimbrel-cli/place-nimbrel-cli.ts'

const cache = path.join(import.meta.dirname, '../.cache')

/** Where a hub on the sample studio is told of the programs. */
export interface StandIns {
  buildVars: Record<string, string>
  env: Record<string, string>
}

export async function placeStandIns({ hasDevkits = true } = {}): Promise<StandIns> {
  const libsDir = path.join(cache, 'libs')
  const none: StandIns = { buildVars: {}, env: {} }
  // All of them put something there at the same time.
  await mkdir(libsDir, { recursive: true })
  const [devkits] = await Promise.all([
    hasDevkits ? placeDevkits(path.join(cache, 'devkits'), libsDir) : none,
    placeDiffer(libsDir),
    placeNimbrelCLI(libsDir),
    // What the project ships itself lies beside them.
    cp(path.join(import.meta.dirname, '../libs'), libsDir, { recursive: true }),
  ])
  return { buildVars: { LIBS_DIR: libsDir, ...devkits.buildVars }, env: devkits.env }
}
