import { readdir, rm } from 'node:fs/promises'
import path from 'node:path'

import type { Feature } from '../hub.ts'
import { dataDirPaths } from './data-dir-paths.ts'

/** Files are written under such a name and then renamed. A hub that is killed in between leaves one behind. */
const UNFINISHED = /\.[0-9a-f]{8}\.tmp$/

async function removeUnfinished(folder: string): Promise<void> {
  // Only with their types does the listing leave out what links lead to, which is not the hub's.
  const entries = await readdir(folder, { recursive: true, withFileTypes: true }).catch(() => [])
  const unfinished = entries.filter(({ name }) => UNFINISHED.test(name))
  await Promise.all(
    unfinished.map(({ name, parentPath }) =>
      rm(path.join(parentPath, name), { force: true }).catch(() => {}),
    ),
  )
}

/** Runs while this hub holds the lock and has written nothing yet, so no write can be in progress. */
export const unfinishedWrites: Feature = {
  name: 'unfinished writes',
  async start(hub) {
    const dirs = hub.use(dataDirPaths)
    // Not the cache of smart builds beside them: its hundreds of thousands of files belong to the maker's tool.
    const folders = [
      path.join(dirs.getUserDataDir(), 'persist'),
      dirs.getAppDataDir(),
      path.join(dirs.getUserDataStorageDir(), 'selfUpdaterBin'),
    ]
    await Promise.all(folders.map(removeUnfinished))
  },
}
