/**
 * Puts the settings in order before a page reads them: those of an older hub get what is new, broken ones start over, and
 * they say whether the member still has to confirm the folder for new builds.
 */
import { existsSync } from 'node:fs'
import path from 'node:path'

import { decodeJson } from '../../../shared/core/codec.ts'
import { AppSettingCodec, DEFAULT_APP_SETTING, SETTING_STATE_KEY } from '../../../shared/frame/settings.ts'
import type { StoredAppSetting } from '../../../shared/frame/settings.ts'
import { dataDirPaths } from '../data-folders/data-dir-paths.ts'
import type { Feature } from '../hub.ts'
import { partLog } from '../logs/logs.ts'
import { stateManager, UNUSABLE_SETTING_STATE_KEY } from './named-states.ts'
import type { StateManager } from './named-states.ts'

const log = partLog('setUpdatedDefaultDownloadDir')

const { mcpServers: _leftAlone, ...refreshedDefaults } = DEFAULT_APP_SETTING

interface RefreshOptions {
  stateManager: StateManager
  /** The file of the installation folders; only its existence matters. */
  directoryPath: string
}

export async function setUpdatedDefaultDownloadDir({
  stateManager: states,
  directoryPath,
}: RefreshOptions): Promise<void> {
  const key = [SETTING_STATE_KEY]
  const stored = await states.loadPersistentNamedState({ key })
  // A file that is locked for a moment still holds the member's settings.
  if (stored._tag === 'Left' && stored.left.load.data !== 'ENOENT') return
  const text = stored._tag === 'Right' ? stored.right : null
  const setting = text === null ? null : decodeJson(AppSettingCodec, text)
  if (text && !setting) await keepUnusable(states, text)

  const refreshed: StoredAppSetting = {
    ...(setting ? { ...refreshedDefaults, ...setting } : DEFAULT_APP_SETTING),
    isDefaultDownloadDirUpdated: existsSync(directoryPath),
  }
  const data = JSON.stringify(refreshed)
  if (data !== text) await states.savePersistentNamedStateAsync({ key, data })
}

async function keepUnusable(states: StateManager, text: string): Promise<void> {
  log.error('load', 'The settings are invalid and start from their defaults')
  // Only a whole record can have its secrets protected.
  const isWhole = text.trimEnd().endsWith('}')
  if (isWhole) await states.savePersistentNamedStateAsync({ key: [UNUSABLE_SETTING_STATE_KEY], data: text })
}

export const settingsAtStartFeature: Feature = {
  name: 'settings at the start',
  start(hub) {
    const downloads = path.join(hub.use(dataDirPaths).getAppDataDir(), 'download-manager')
    return setUpdatedDefaultDownloadDir({
      stateManager: hub.use(stateManager),
      directoryPath: path.join(downloads, 'dbdirectory.json'),
    })
  },
}
