/** The worker of the verb "make-dir-writeable", which prepares folders for other users of the machine. */
import { constants } from 'node:fs'
import { chmod, mkdir, open, readdir } from 'node:fs/promises'

import type { NodePlatform } from '../../../shared/frame/platforms.ts'

const OPEN_TO_ALL = 0o777

type Log = (...values: unknown[]) => void

/** One folder after the other. Rejects at the first that can't be prepared. */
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

/** Names a place without opening it: no permission is needed and no device wakes up. Node has no name for it. */
const O_PATH = 0o10000000

/**
 * This may run as administrator in folders that others can write. So it reaches everything through its
 * folder's handle: a link put in a folder's or file's place is never followed.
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
