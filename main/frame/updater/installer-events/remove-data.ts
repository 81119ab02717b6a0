/** What an uninstall removes beside the hub itself. */
import { rm } from 'node:fs/promises'
import path from 'node:path'

import { isRecord } from '../../../../shared/core/codec.ts'
import { resolveInside } from '../../../files/inside.ts'
import { readTextFile } from '../../../files/read-file.ts'
import type { Machine } from '../../hub.ts'
import { readVariable } from '../read-variable.ts'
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
    findFolders: (content) => [fieldOf('path')(content)],
    failure: 'Remove local cache smart build error',
  },
]

type MachineFacts = Pick<Machine, 'env' | 'homeDir'>

const MEMBERS_FOLDERS = ['Desktop', 'Documents', 'Downloads', 'Music', 'Pictures', 'Videos']
const SYSTEM_FOLDERS = [
  'SystemRoot',
  'ProgramFiles',
  'ProgramFiles(x86)',
  'ProgramData',
  'AppData',
  'LocalAppData',
]

/** A build may have been put right into such a folder, beside everything else that is there. */
export function isOnlyTheHubs(folder: string, { env, homeDir }: MachineFacts): boolean {
  const isRoot = path.dirname(folder) === folder
  if (!path.isAbsolute(folder) || isRoot) return false
  const foreignPlaces = [
    homeDir,
    ...MEMBERS_FOLDERS.map((name) => path.join(homeDir, name)),
    ...SYSTEM_FOLDERS.map((name) => readVariable(env, name)).filter((place) => place !== undefined),
  ]
  return foreignPlaces.every(
    (place) => path.relative(folder, place) !== '' && resolveInside(folder, place) === null,
  )
}

async function readFolders({ file, findFolders }: Store, appDataDir: string): Promise<string[]> {
  const content = await readTextFile(path.join(appDataDir, ...file))
  if (content.state === 'missing') return []
  if (content.state === 'unreadable') throw content.error
  return findFolders(JSON.parse(content.value)).filter((folder) => typeof folder === 'string')
}

/** Each removal ends before the next begins, and none keeps the others from theirs. */
export async function removeMemberData(
  { userDataDir }: InstalledPlaces,
  machine: MachineFacts,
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
      if (isOnlyTheHubs(folder, machine)) await removeFolder(folder).catch(note)
      else note(`The folder "${folder}" is left alone, as it may hold other files`)
    }
  }
  await removeFolder(userDataDir).catch((error: unknown) =>
    log.error({ info: 'Remove user data error', error }),
  )
}
