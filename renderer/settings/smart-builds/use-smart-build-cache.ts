import { sleep } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { useMainValue } from '../../foundation/bridge/use-main-value.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { smartBuildManagerProxy } from '../../foundation/proxies/proxies.ts'
import { t } from '../../texts/texts.ts'
import { useSaveSettings } from '../save-settings.ts'

/** Keeps the message about the work visible long enough to read it. */
const SHORTEST_WAIT_MS = 2000

const { getLocalCacheDirectory, getSizeLocalCacheDirectory, isProcessRunning, processFinish } =
  smartBuildManagerProxy

async function moveCache(folder: string): Promise<void> {
  const moved = await smartBuildManagerProxy.changeLocalCacheDirectory(folder)
  if (isLeft(moved)) throw new Error(moved.left)
}

/** The local cache of the smart-build installer, with the actions to move and clear it. */
export function useSmartBuildCache() {
  const [folder, showFolder] = useMainValue(getLocalCacheDirectory)
  /** Null while the files are counted, which takes long for a big cache. */
  const [bytes, showBytes] = useMainValue(getSizeLocalCacheDirectory, (take) =>
    processFinish(() => void getSizeLocalCacheDirectory().then(take, reportTo('[settings] / cacheSize'))),
  )
  /** The cache can't be moved or cleared while the installer works on it. */
  const [isBusy] = useMainValue(isProcessRunning, (take) => processFinish(() => take(false)))
  const { running: work, run } = useTask<'moving' | 'clearing'>()
  const { tellSaved } = useSaveSettings()
  const notify = useNotify()

  async function move(folder: string): Promise<void> {
    const [moved] = await Promise.allSettled([moveCache(folder), sleep(SHORTEST_WAIT_MS)])
    if (moved.status === 'fulfilled') {
      await getLocalCacheDirectory().then(showFolder, reportTo('[settings] / cacheFolder'))
      tellSaved()
    } else {
      reportTo('[settings] / moveCache')(moved.reason)
      notify.warn(t('setting.cacheStorageManagement.failureMove'))
    }
  }
  async function clear(): Promise<void> {
    const isCleared = await smartBuildManagerProxy
      .clearLocalCacheDirectory()
      .catch(reportTo('[settings] / clearCache'))
    // Some files may be gone even if clearing failed, so read the size again.
    await getSizeLocalCacheDirectory().then(showBytes, reportTo('[settings] / cacheSize'))
    if (isCleared) {
      notify.success(t('setting.cacheStorageManagement.clearCacheCompleted'))
      await sleep(SHORTEST_WAIT_MS)
    } else {
      notify.warn('The local cache could not be cleared')
    }
  }
  return {
    folder,
    bytes,
    isBusy: isBusy === true,
    work,
    move: (folder: string) => run(() => move(folder), 'moving'),
    clear: () => run(clear, 'clearing'),
  }
}
