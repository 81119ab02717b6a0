/** Does the work of the verb "make-dir-writeable", which opens folders to other users of the machine. */
import { constants } from 'node:fs'
import { chmod, mkdir, open, readdir } from 'node:fs/promises'

import type { NodePlatform } from '../../../shared/frame/platforms.ts'

const OPEN_TO_ALL = 0o777

type Log = (...values: unknown[]) => void

/** Handles one folder after the other, and rejects at the first that fails. */
export async function ensureAppDataWritable(
  dirs: readonly string[],
  platform: NodePlatform,
  log: Log = () => {},
): Promise<void> {
  for (const dir of dirs) {
    if (platform === 'win32') {
      log('ensuring dir exists:', dir)
      await mkdir(dir, { recursive: true })
    }
    if (platform === 'linux') {
      await mkdir(dir, { recursive: true })
      await openUp(dir)
    }
  }
}

/**
 * Opens a path without reading it, which needs no permission and wakes up no device. Node has no name for this flag.
 */
const O_PATH = 0o10000000

/**
 * This may run as administrator in folders to which others can write. So it reaches every file through the handle of
 * its folder, and never follows a link that somebody has put in place of a file or folder.
 */
async function openUp(place: string): Promise<void> {
  const handle = await open(place, O_PATH | constants.O_NOFOLLOW)
  try {
    const facts = await handle.stat()
    if (!facts.isFile() && !facts.isDirectory()) return
    const here = `/proc/self/fd/${handle.fd}`
    await chmod(here, OPEN_TO_ALL)
    if (!facts.isDirectory()) return
    for (const name of await readdir(here)) await openUp(`${here}/${name}`)
  } finally {
    await handle.close()
  }
}
