/** Chooses the files of the hub's folders that go into a support bundle. Some never leave the machine. */
import type { Dirent } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import path from 'node:path'

import { SETTING_STATE_KEY } from '../../../shared/frame/settings.ts'

export interface BundledFile {
  file: string
  /** The file's name in the archive. */
  name: string
}

/** Logs that a bundle contains only on request, but then whatever their age. */
export const FIXED_SCOPED_LOGS = [
  'main.log',
  'renderer.log',
  'user-tracker.log',
  'network-error.log',
  'long-fetch.log',
  'blank-card.log',
]

/**
 * The sign-in, headers of MCP servers, passwords of test accounts, and what the member has told the assistant. Support
 * does not need any of this, encrypted or not.
 */
const STATES_WITH_SECRETS = [
  'user-session',
  SETTING_STATE_KEY,
  'TXCloudAccountStorageServiceV2',
  'ai-chat-history',
]

/** This log repeats what the member has asked the assistant. */
const LOG_OF_ASSISTANT = /^ai-assistant(\.old)?\.log$/

/** Backups and unfinished copies have the same name with a further ending. */
const holdsSecrets = (stateName: string): boolean =>
  STATES_WITH_SECRETS.some((name) => stateName === name || stateName.startsWith(`${name}.`))

const listFolder = (folder: string): Promise<Dirent[]> =>
  readdir(folder, { withFileTypes: true }).catch(() => [])

/** `isWanted` also decides about folders; the content of a rejected folder is skipped. Links are not followed. */
export async function listFilesBelow(
  folder: string,
  below: string,
  isWanted: (file: string) => boolean | Promise<boolean> = () => true,
): Promise<BundledFile[]> {
  const found: BundledFile[] = []
  for (const entry of await listFolder(folder)) {
    const file = path.join(folder, entry.name)
    const name = path.join(below, entry.name)
    if (!(entry.isFile() || entry.isDirectory()) || !(await isWanted(file))) continue
    if (entry.isFile()) found.push({ file, name })
    else found.push(...(await listFilesBelow(file, name, isWanted)))
  }
  return found
}

/** Lists the hub's stores below the given user-data folder. */
export async function listStores(userDataDir: string): Promise<BundledFile[]> {
  const persistDir = path.join(userDataDir, 'persist')
  const isOpen = (file: string) => path.dirname(file) !== persistDir || !holdsSecrets(path.basename(file))
  return [
    ...(await listFilesBelow(path.join(userDataDir, 'app-storage', 'appdata'), 'appdata')),
    ...(await listFilesBelow(persistDir, 'persist', isOpen)),
  ]
}

/** Returns a function that checks whether a file or folder has changed since `time`. */
export const changedSince =
  (time: number) =>
  async (file: string): Promise<boolean> => {
    const facts = await stat(file).catch(() => null)
    return facts !== null && facts.mtimeMs >= time
  }

/** Does not look into folders, which hold earlier bundles. */
export async function listRecentLogs(logDir: string, since: number): Promise<BundledFile[]> {
  const isRecent = changedSince(since)
  const found: BundledFile[] = []
  for (const entry of await listFolder(logDir)) {
    const file = path.join(logDir, entry.name)
    const isCandidate =
      entry.isFile() && !FIXED_SCOPED_LOGS.includes(entry.name) && !LOG_OF_ASSISTANT.test(entry.name)
    if (isCandidate && (await isRecent(file))) found.push({ file, name: entry.name })
  }
  return found
}
