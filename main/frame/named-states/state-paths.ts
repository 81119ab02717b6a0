import path from 'node:path'

import { left, right } from '../../../shared/core/result.ts'
import { EmptyKeyError } from '../../../shared/frame/named-states.ts'
import type { DataDirPaths } from '../data-folders/data-dir-paths.ts'
import { resolveInside } from '../../files/inside.ts'

export interface StatePersistPaths {
  getPersistDataDir(): string
}

const stripAbsoluteFromPath = (element: string): string =>
  element.replaceAll('../', '').replace(/^\//, '').trim()

function cleanAndValidateKey(key: readonly string[]) {
  const cleaned = key.map(stripAbsoluteFromPath).filter((element) => element !== '')
  return cleaned.length > 0 ? right(cleaned) : left(EmptyKeyError.make(null))
}

/** Whatever the key contains, the file is always inside the folder of named states. */
function createNamedStateFilePathFromKey(paths: StatePersistPaths, key: readonly string[]) {
  const cleaned = cleanAndValidateKey(key)
  if (cleaned._tag === 'Left') return cleaned
  const file = resolveInside(paths.getPersistDataDir(), path.join(...cleaned.right))
  return file ? right(file) : left(EmptyKeyError.make(null))
}

export const StateManagerPathsHelper = {
  make: (dataDirs: DataDirPaths): StatePersistPaths => ({
    getPersistDataDir: () => path.join(dataDirs.getUserDataDir(), 'persist'),
  }),
  stripAbsoluteFromPath,
  cleanAndValidateKey,
  createNamedStateFilePathFromKey,
}
