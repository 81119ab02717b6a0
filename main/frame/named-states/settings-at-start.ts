/**
 * Prepares the settings before a page reads them. Settings of an older hub get the new fields, and invalid ones are
 * replaced with the defaults. They also record whether the member still has to confirm the folder for new builds.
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
  /** The file with the installation folders. Only its existence matters. */
  directoryPath: string
}

export async function setUpdatedDefaultDownloadDir({
  stateManager: states,
  directoryPath,
}: RefreshOptions): Promise<void> {
  const key = [SETTING_STATE_KEY]
  const stored = await states.loadPersistentNamedState({ key })
  // A file that cannot be read at the moment still holds the member's settings, so it must not be replaced.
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
  // Secrets can be protected only in a complete record, so an incomplete one is not kept.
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
