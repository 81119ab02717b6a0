/** Which files a support bundle takes from the hub's folders, and which never leave the machine. */
import type { Dirent } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import path from 'node:path'

import { SETTING_STATE_KEY } from '../../../shared/frame/settings.ts'

export interface BundledFile {
  file: string
  /** The name of its entry. */
  name: string
}

/** Logs that a bundle takes whatever their age, and only when asked. */
export const FIXED_SCOPED_LOGS = [
  'main.log',
  'renderer.log',
  'user-tracker.log',
  'network-error.log',
  'long-fetch.log',
  'blank-card.log',
]

/**
 * Sign-in, MCP headers, the passwords of test accounts, and whatever the member has told the assistant. Protected or not,
 * support has no use for them.
 */
const STATES_WITH_SECRETS = [
  'user-session',
  SETTING_STATE_KEY,
  'TXCloudAccountStorageServiceV2',
  'ai-chat-history',
]

/** It repeats what the member has asked. */
const LOG_OF_ASSISTANT = /^ai-assistant(\.old)?\.log$/

/** Copies that were set aside or are being written carry the same name and an ending. */
const holdsSecrets = (stateName: string): boolean =>
  STATES_WITH_SECRETS.some((name) => stateName === name || stateName.startsWith(`${name}.`))

const listFolder = (folder: string): Promise<Dirent[]> =>
  readdir(folder, { withFileTypes: true }).catch(() => [])

/** `isWanted` decides about folders too: what lies in a refused one is not looked at. Links are not followed. */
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

/** The hub's stores under the given user-data folder. */
export async function listStores(userDataDir: string): Promise<BundledFile[]> {
  const persistDir = path.join(userDataDir, 'persist')
  const isOpen = (file: string) => path.dirname(file) !== persistDir || !holdsSecrets(path.basename(file))
  return [
    ...(await listFilesBelow(path.join(userDataDir, 'app-storage', 'appdata'), 'appdata')),
    ...(await listFilesBelow(persistDir, 'persist', isOpen)),
  ]
}

/** Tells whether a file or folder has changed since then. */
export const changedSince =
  (time: number) =>
  async (file: string): Promise<boolean> => {
    const facts = await stat(file).catch(() => null)
    return facts !== null && facts.mtimeMs >= time
  }

/** Earlier bundles lie in folders of their own, which are not entered. */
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
