/** Removes the member's data during an uninstall. */
import { writeFile } from 'node:fs/promises'
import path from 'node:path'

import { anything, isRecord } from '../../../../shared/core/codec.ts'
import { readJsonFile } from '../../../files/read-file.ts'
import { removePatiently } from '../../../files/remove-patiently.ts'
import { CACHE_FOLDER_NAME, isOnlyTheHubs } from '../../data-folders/own-folders.ts'
import type { FolderFacts } from '../../data-folders/own-folders.ts'
import { startScript } from '../start-detached.ts'
import type { SquirrelEventFileLogger } from './installer-log.ts'
import type { InstalledPlaces } from './places.ts'

/** Retries after short pauses, since the installer ends the hub after ten seconds. */
export const removeFolder = (folder: string): Promise<void> => removePatiently(folder, { pauseMs: 1000 })

interface Store {
  file: string[]
  /** Returns the folders that the hub has filled. Accepts any content. */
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
    // An earlier hub put the cache directly into the folder that the member had chosen, beside other files. Such a
    // folder is kept.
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

/** Lists everything that the hub has stored on the machine, with its own data last. */
async function listMemberData(
  { userDataDir }: InstalledPlaces,
  machine: FolderFacts,
  log: SquirrelEventFileLogger,
): Promise<string[]> {
  const appDataDir = path.join(userDataDir, 'app-storage', 'appdata')
  const owned: string[] = []
  for (const store of STORES) {
    const note = (error: unknown) => log.error({ info: store.failure, error })
    const folders = await readFolders(store, appDataDir).catch((error: unknown) => {
      note(error)
      return []
    })
    for (const folder of folders) {
      if (await isOnlyTheHubs(folder, machine)) owned.push(folder)
      else note(`The folder "${folder}" is left alone, as it may hold other files`)
    }
  }
  return [...owned, userDataDir]
}

const variableOf = (at: number) => `HUB_FOLDER_${at}`

/**
 * Writes a script that removes `count` folders. Their paths come from the environment, since a path in the script
 * could mean something special to the command shell. Each folder is renamed first: the member may reinstall the hub
 * while hundreds of gigabytes are being removed, and its new data must stay. The script retries, because some folders
 * are in use for a moment, such as the hub's own until it has ended. If a folder is a link, "rmdir" keeps the link's
 * target.
 */
function writeRemoval(count: number): string {
  const forEach = (...lines: string[]) =>
    Array.from({ length: count }, (_, at) =>
      lines.map((line) => line.replaceAll('FOLDER', `%${variableOf(at)}%`)),
    ).flat()
  const whileStays = (label: string, ...lines: string[]) => [
    'set /a tries=0',
    `:${label}`,
    'set stays=',
    ...forEach(...lines),
    `if not defined stays goto after-${label}`,
    'set /a tries+=1',
    `if %tries% geq 30 goto after-${label}`,
    '"%SystemRoot%\\System32\\ping.exe" -n 2 127.0.0.1 >nul',
    `goto ${label}`,
    `:after-${label}`,
  ]
  return [
    '@echo off',
    'set ending=removed-%RANDOM%%RANDOM%',
    ...whileStays(
      'rename',
      'if not exist "FOLDER.%ending%" move "FOLDER" "FOLDER.%ending%" >nul 2>nul',
      'if not exist "FOLDER.%ending%" if exist "FOLDER" set stays=yes',
    ),
    ...forEach('if not exist "FOLDER.%ending%" if exist "FOLDER" echo "FOLDER" is in use and stays>>"%~1"'),
    ...whileStays(
      'remove',
      'if exist "FOLDER.%ending%" rmdir /s /q "FOLDER.%ending%" 2>nul',
      'if exist "FOLDER.%ending%" set stays=yes',
    ),
    ...forEach('if exist "FOLDER.%ending%" echo "FOLDER.%ending%" stays in part>>"%~1"'),
    '',
  ].join('\r\n')
}

/** Removing large builds takes longer than the installer waits for the hub, so a command shell does it afterwards. */
export async function removeMemberData(
  places: InstalledPlaces,
  machine: FolderFacts,
  log: SquirrelEventFileLogger,
): Promise<void> {
  const folders = await listMemberData(places, machine, log)
  const named = folders.map((folder, at) => [variableOf(at), path.resolve(folder)])
  const env = { ...machine.env, ...Object.fromEntries(named) }
  try {
    await writeFile(places.removalScript, writeRemoval(folders.length))
    await startScript(places.removalScript, [places.logFile], env)
  } catch (error) {
    log.error({ info: 'Remove user data error', error })
    for (const folder of folders) await removeFolder(folder).catch(() => {})
  }
}
