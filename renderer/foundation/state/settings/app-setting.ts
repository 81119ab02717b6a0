/**
 * The member's settings, kept by the main process. Every read and write goes through one queue: of two quick
 * changes from different screens neither is lost.
 */
import { isRight } from '../../../../shared/core/result.ts'
import type { SaveResult } from '../../../../shared/frame/named-states.ts'
import { readAppSetting, SETTING_STATE_KEY } from '../../../../shared/frame/settings.ts'
import type { AppSetting, StoredAppSetting } from '../../../../shared/frame/settings.ts'
import { SerialTasks } from '../../hooks/hooks.ts'
import { fileLogger } from '../../logging/page-logger.ts'
import { stateManagerRendererProxy } from '../../proxies/frame.ts'

const { loadPersistentNamedState, savePersistentNamedStateAsync } = stateManagerRendererProxy.bridge
const { enqueueTask } = SerialTasks.make()

const key = [SETTING_STATE_KEY]

/** Null for settings that exist but can't be read now: they must not be taken for missing and written over. */
async function load(): Promise<AppSetting | null> {
  const stored = await loadPersistentNamedState({ key })
  if (isRight(stored)) return readAppSetting(stored.right)
  return stored.left.load.data === 'ENOENT' ? readAppSetting(null) : null
}

const loadPersistentAppSetting = async (): Promise<AppSetting> => (await load()) ?? readAppSetting(null)

const savePersistentAppSetting = (settings: StoredAppSetting): Promise<SaveResult> =>
  savePersistentNamedStateAsync({ key, data: JSON.stringify(settings) })

async function isSaved(settings: StoredAppSetting): Promise<boolean> {
  try {
    return isRight(await savePersistentAppSetting(settings))
  } catch (error) {
    fileLogger({ scope: '[appSetting] / save', type: 'error', message: error })
    return false
  }
}

/** The stored settings, with defaults where they are missing or cannot be used. */
export const getAppSetting = (): Promise<AppSetting> => enqueueTask(loadPersistentAppSetting)

/** Stores the whole record, and gives the settings that hold then: the older ones after a failure. */
export const updateAppSetting = (settings: StoredAppSetting): Promise<AppSetting> =>
  enqueueTask(async () =>
    (await isSaved(settings)) ? readAppSetting(JSON.stringify(settings)) : loadPersistentAppSetting(),
  )

/** Changes some fields and leaves all others as they are stored. Gives the settings that hold then. */
export const changeAppSetting = (change: Partial<AppSetting>): Promise<AppSetting> =>
  enqueueTask(async () => {
    const stored = await load()
    if (!stored) {
      fileLogger({
        scope: '[appSetting] / change',
        type: 'error',
        message: 'The settings cannot be read now',
      })
      return readAppSetting(null)
    }
    const changed = { ...stored, ...change }
    return (await isSaved(changed)) ? changed : stored
  })

type CardSize = AppSetting['cardSize']

export const updateCardSize = async (cardSize: CardSize): Promise<CardSize> =>
  (await changeAppSetting({ cardSize })).cardSize
