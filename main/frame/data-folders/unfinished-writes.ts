import { readdir, rm } from 'node:fs/promises'
import path from 'node:path'

import type { Feature } from '../hub.ts'
import { dataDirPaths } from './data-dir-paths.ts'

/** Files are written under such a name and then renamed. A hub that is killed in between leaves the file behind. */
const UNFINISHED = /\.[0-9a-f]{8}\.tmp$/

async function removeUnfinished(folder: string): Promise<void> {
  // With `withFileTypes` the listing does not follow links, whose targets do not belong to the hub.
  const entries = await readdir(folder, { recursive: true, withFileTypes: true }).catch(() => [])
  const unfinished = entries.filter(({ name }) => UNFINISHED.test(name))
  await Promise.all(
    unfinished.map(({ name, parentPath }) =>
      rm(path.join(parentPath, name), { force: true }).catch(() => {}),
    ),
  )
}

/** Runs when this hub holds the lock and has written nothing yet, so no write can be in progress. */
export const unfinishedWrites: Feature = {
  name: 'unfinished writes',
  async start(hub) {
    const dirs = hub.use(dataDirPaths)
    // Skips the cache of smart builds beside these folders: its hundreds of thousands of files belong to the maker's
    // tool.
    const folders = [
      path.join(dirs.getUserDataDir(), 'persist'),
      dirs.getAppDataDir(),
      path.join(dirs.getUserDataStorageDir(), 'selfUpdaterBin'),
    ]
    await Promise.all(folders.map(removeUnfinished))
  },
}
