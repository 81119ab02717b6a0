import { mkdir, readdir } from 'node:fs/promises'
import path from 'node:path'

import { left, tryCatchAsync } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { resolveInside } from '../files/inside.ts'
import type { Machine } from '../frame/hub.ts'

/**
 * The folders in which games record their sessions, one for each launch. They are kept after the launch for later
 * inspection.
 */
export function makeSessionFolders({ env, homeDir }: Pick<Machine, 'env' | 'homeDir'>) {
  const sessions = path.join(env['USERPROFILE'] || env['HOME'] || homeDir, '.nimbrel')

  async function inFolder<T>(
    alias: string,
    work: (folder: string) => Promise<T>,
  ): Promise<Result<string, T>> {
    const folder = resolveInside(sessions, alias)
    return folder ? tryCatchAsync(() => work(folder), String) : left(`'${alias}' is no name of a session`)
  }

  return {
    make: (alias: string) => inFolder(alias, (folder) => mkdir(folder, { recursive: true }).then(() => null)),
    findSession: (alias: string) => inFolder(alias, async (folder) => (await readdir(folder))[0] ?? ''),
  }
}
