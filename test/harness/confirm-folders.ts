import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { buildSettings } from '../../shared/build-settings.ts'
import type { Shell } from '../../main/shell/shell.ts'

/** Skips the first-start screen, as if the member had already confirmed the download folder. */
export async function confirmFolders({ paths }: Pick<Shell, 'paths'>): Promise<void> {
  const userData = path.join(path.dirname(paths.defaultUserData), buildSettings.vars['PRODUCT_NAME']!)
  const file = path.join(userData, 'app-storage/appdata/download-manager/dbdirectory.json')
  await mkdir(path.dirname(file), { recursive: true })
  const folders = JSON.stringify({ map: [], default: path.join(userData, 'builds') })
  await writeFile(file, folders, { flag: 'wx' }).catch((error: NodeJS.ErrnoException) => {
    // An earlier start of this hub has already stored a folder.
    if (error.code !== 'EEXIST') throw error
  })
}
