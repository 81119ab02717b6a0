import { readdir } from 'node:fs/promises'
import path from 'node:path'

import { removeFolder } from './remove-data.ts'
import type { SquirrelEventFileLogger } from './installer-log.ts'
import type { InstalledPlaces } from './places.ts'

/** In the names of its folders, the installer leaves out the dot of a version such as "1.2.0-alpha.3". */
const versionOf = (folderName: string): string =>
  folderName.replace('app-', '').replace(/alpha(?!\.)/, 'alpha.')

/**
 * Removes all versions except the running one. Testers of alpha versions install often, and the installer framework
 * keeps the versions that it has replaced.
 */
export async function removeOtherVersions(
  { installationDir, versionDir }: InstalledPlaces,
  runningVersion: string,
  log: SquirrelEventFileLogger,
): Promise<void> {
  const names = await readdir(installationDir).catch(() => [])
  const others = names.filter(
    (name) =>
      name.includes('app-') && name !== path.basename(versionDir) && versionOf(name) !== runningVersion,
  )
  await Promise.all(
    others.map(async (name) => {
      try {
        await removeFolder(path.join(installationDir, name))
        log.info({ info: `${name} deleted.` })
      } catch (error) {
        log.error({ info: `${name} could not be deleted.`, error })
      }
    }),
  )
}
