/** Where the hub keeps its files. */
import { tmpdir } from 'node:os'
import path from 'node:path'

import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { service } from '../hub.ts'
import { readVariable } from '../read-variable.ts'

export interface DataDirPaths {
  getUserDataDir(): string
  getUserDataStorageDir(): string
  getAppDataDir(): string
  /** Where builds are installed unless the member has chosen another folder. */
  getUserDataBuildDir(): string
  /** Where earlier versions kept the data of all users of the machine. */
  getProgramDataDir(): string
}

/** The data folders, for every feature that stores files. */
export const dataDirPaths = service<DataDirPaths>('data folders')

interface MachineFacts {
  platform: NodePlatform
  env: Record<string, string | undefined>
}

/** Returns the root folder for machine-wide data, or null on a system where the hub knows none. */
export function getProgramDataDir({ platform, env }: MachineFacts): string | null {
  if (platform === 'linux') return '/var/lib'
  if (platform === 'darwin') return '/usr/local/lib'
  const root = platform === 'win32' ? readVariable(env, 'ProgramData') : undefined
  if (!root) return null
  return path.win32.isAbsolute(root) ? root : path.resolve(root)
}

export const DataDirPathsHelper = {
  make({
    productName,
    userDataDir,
    ...machine
  }: MachineFacts & { productName: string; userDataDir: string }): DataDirPaths {
    const storage = path.join(userDataDir, 'app-storage')
    return {
      getUserDataDir: () => userDataDir,
      getUserDataStorageDir: () => storage,
      getAppDataDir: () => path.join(storage, 'appdata'),
      getUserDataBuildDir: () => path.join(userDataDir, 'builds'),
      getProgramDataDir() {
        const root = getProgramDataDir(machine)
        if (root) return path.join(root, productName)
        console.error('Not implemented, returning temporary directory')
        return tmpdir()
      },
    }
  },
}
