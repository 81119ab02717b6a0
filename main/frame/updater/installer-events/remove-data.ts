/** What an uninstall removes beside the hub itself. */
import { rm } from 'node:fs/promises'
import path from 'node:path'

import { anything, isRecord } from '../../../../shared/core/codec.ts'
import { readJsonFile } from '../../../files/read-file.ts'
import { CACHE_FOLDER_NAME, isOnlyTheHubs } from '../../data-folders/own-folders.ts'
import type { FolderFacts } from '../../data-folders/own-folders.ts'
import type { InstallerLog } from './installer-log.ts'
import type { InstalledPlaces } from './places.ts'

/** Antivirus and indexers hold files for a moment. */
export const removeFolder = (folder: string): Promise<void> =>
  rm(folder, { recursive: true, force: true, maxRetries: 3, retryDelay: 1000 })

interface Store {
  file: string[]
  /** The folders that the hub has filled, in whatever the file holds. */
  findFolders(content: unknown): unknown[]
  failure: string
}

const valuesOf = (value: unknown): unknown[] =>
  typeof value === 'object' && value !== null ? Object.values(value) : []

const fieldOf = (name: string) => (value: unknown) => (isRecord(value) ? value[name] : undefined)

const isOwnCacheFolder = (folder: unknown) =>
  typeof folder === 'string' && path.basename(folder) === CACHE_FOLDER_NAME

const STORES: Store[] = [
  {
    file: ['download-manager', 'dbcontrol.json'],
    findFolders: (content) => valuesOf(fieldOf('map')(content)).map(fieldOf('appDirectory')),
    failure: 'Remove buildinfo error',
  },
  {
    file: ['smartbuild-nbctlmp'],
    findFolders: (content) => valuesOf(content).map(fieldOf('pathStaging')),
    failure: 'Remove smartbuild error',
  },
  {
    file: ['download-manager', 'dbLocalCacheDirectory.json'],
    // An earlier hub kept the cache right in the folder that the member had picked, beside whatever else is there.
    findFolders: (content) => [fieldOf('path')(content)].filter(isOwnCacheFolder),
    failure: 'Remove local cache smart build error',
  },
]

async function readFolders({ file, findFolders }: Store, appDataDir: string): Promise<string[]> {
  const content = await readJsonFile(path.join(appDataDir, ...file), anything)
  if (content.state === 'missing') return []
  if (content.state === 'unreadable') throw content.error
  if (content.state === 'invalid') throw new Error(content.reason)
  return findFolders(content.value).filter((folder) => typeof folder === 'string')
}

/** Each removal ends before the next begins, and none keeps the others from theirs. */
export async function removeMemberData(
  { userDataDir }: InstalledPlaces,
  machine: FolderFacts,
  log: InstallerLog,
): Promise<void> {
  const appDataDir = path.join(userDataDir, 'app-storage', 'appdata')
  for (const store of STORES) {
    const note = (error: unknown) => log.error({ info: store.failure, error })
    const folders = await readFolders(store, appDataDir).catch((error: unknown) => {
      note(error)
      return []
    })
    for (const folder of folders) {
      if (await isOnlyTheHubs(folder, machine)) await removeFolder(folder).catch(note)
      else note(`The folder "${folder}" is left alone, as it may hold other files`)
    }
  }
  await removeFolder(userDataDir).catch((error: unknown) =>
    log.error({ info: 'Remove user data error', error }),
  )
}
