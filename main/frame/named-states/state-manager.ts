/** Stores named states: one file for each key, with one operation at a time on each file. */
import { rm } from 'node:fs/promises'
import path from 'node:path'

import { inTurn } from '../../../shared/core/in-turn.ts'
import type { InTurn } from '../../../shared/core/in-turn.ts'
import { left, right } from '../../../shared/core/result.ts'
import { LoadError, WriteError } from '../../../shared/frame/named-states.ts'
import type { LoadResult, RemoveResult, SaveResult } from '../../../shared/frame/named-states.ts'
import { SETTING_STATE_KEY } from '../../../shared/frame/settings.ts'
import { readTextFile } from '../../files/read-file.ts'
import { writeFileSafely } from '../../files/write-file.ts'
import type { Shell } from '../../shell/shell.ts'
import { partLog } from '../logs/logs.ts'
import { isProtected, protectText, unprotectText } from '../secrets/secrets.ts'
import { changeSettingSecrets } from './setting-secrets.ts'
import { StateManagerPathsHelper } from './state-paths.ts'
import type { StatePersistPaths } from './state-paths.ts'

const log = partLog('StateManager')

export interface StateManager {
  savePersistentNamedStateAsync(state: { key: readonly string[]; data: string }): Promise<SaveResult>
  loadPersistentNamedState(state: { key: readonly string[] }): Promise<LoadResult>
  removePersistentNamedState(state: { key: readonly string[] }): Promise<RemoveResult>
  /** Protects the secrets that an older hub has stored as plain text. */
  protectStoredSecrets(): Promise<void>
}

interface StateManagerOptions {
  statePersistPaths: StatePersistPaths
  secrets: Shell['secrets']
}

/** Settings that could not be used are kept under this key, including their secrets. */
export const UNUSABLE_SETTING_STATE_KEY = `${SETTING_STATE_KEY}.unusable`

export function makeStateManager({ statePersistPaths, secrets }: StateManagerOptions): StateManager {
  const fileOf = (key: readonly string[]) =>
    StateManagerPathsHelper.createNamedStateFilePathFromKey(statePersistPaths, key)
  const filesWithSecrets = new Set(
    [SETTING_STATE_KEY, UNUSABLE_SETTING_STATE_KEY].map((name) =>
      path.join(statePersistPaths.getPersistDataDir(), name),
    ),
  )
  /** Texts with secrets that cannot be protected on this machine. They are kept until the hub ends. */
  const unprotected = new Map<string, string>()
  const inOrder = makeFileOrder()

  async function close(file: string, data: string): Promise<string> {
    unprotected.delete(file)
    if (!filesWithSecrets.has(file)) return data
    return changeSettingSecrets(data, async (value) => {
      const sealed = isProtected(value) ? value : await protectText(secrets, value)
      if (sealed === null) unprotected.set(file, data)
      return sealed ?? ''
    })
  }

  async function open(file: string, stored: string): Promise<string> {
    if (!filesWithSecrets.has(file)) return stored
    const kept = unprotected.get(file)
    // A secret that cannot be decrypted now is returned encrypted, so that the next save does not lose it.
    return (
      kept ?? changeSettingSecrets(stored, async (value) => (await unprotectText(secrets, value)) ?? value)
    )
  }

  async function protectStored(file: string): Promise<void> {
    const stored = await readTextFile(file)
    if (stored.state !== 'read') return
    const sealed = await changeSettingSecrets(stored.value, async (value) =>
      isProtected(value) ? value : ((await protectText(secrets, value)) ?? value),
    )
    if (sealed === stored.value) return
    await writeFileSafely(file, sealed).catch((error: unknown) => log.error('protect', { error }))
  }

  return {
    async protectStoredSecrets() {
      await Promise.all([...filesWithSecrets].map((file) => inOrder(file, () => protectStored(file))))
    },
    async savePersistentNamedStateAsync({ key, data }) {
      const file = fileOf(key)
      if (file._tag === 'Left') return file
      return inOrder(file.right, async () => {
        try {
          await writeFileSafely(file.right, await close(file.right, data))
          return right(true)
        } catch (error) {
          log.error('save', { key, error })
          return left(WriteError.make(null))
        }
      })
    },
    async loadPersistentNamedState({ key }) {
      const file = fileOf(key)
      if (file._tag === 'Left') return file
      return inOrder(file.right, async () => {
        const content = await readTextFile(file.right)
        if (content.state === 'read') return right(await open(file.right, content.value))
        if (content.state === 'missing') return left(LoadError.make('ENOENT'))
        const { error } = content
        log.error('load', { key, error })
        return left(LoadError.make(null))
      })
    },
    async removePersistentNamedState({ key }) {
      const file = fileOf(key)
      if (file._tag === 'Left') return file
      return inOrder(file.right, async () => {
        unprotected.delete(file.right)
        await rm(file.right, { force: true })
        return right(null)
      })
    },
  }
}

/** Operations on the same file run one after the other. Different files do not wait for each other. */
function makeFileOrder() {
  const queues = new Map<string, InTurn>()
  return <T>(file: string, work: () => Promise<T>): Promise<T> => {
    const queue = queues.get(file) ?? inTurn()
    queues.set(file, queue)
    return queue(work)
  }
}
