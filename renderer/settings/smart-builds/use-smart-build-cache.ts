import { useEffect, useState } from 'react'

import { sleep } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { smartBuildManagerProxy } from '../../foundation/proxies/proxies.ts'
import { t } from '../../texts/texts.ts'
import { useSaveSettings } from '../save-settings.ts'

/** Long enough to read what the hub is doing. */
const SHORTEST_WAIT_MS = 2000

interface CacheFacts {
  /** Null until it is read. */
  folder: string | null
  /** Null while it is counted: a big cache has very many files. */
  bytes: number | null
  /** While the maker's tool works on the cache, it can neither move nor be cleared. */
  isBusy: boolean
}

const report = (step: string) => (message: unknown) =>
  fileLogger({ scope: `[settings] / ${step}`, type: 'error', message })

const readFolder = async () => ({ folder: await smartBuildManagerProxy.getLocalCacheDirectory() })
const count = async () => ({ bytes: await smartBuildManagerProxy.getSizeLocalCacheDirectory() })

async function moveCache(folder: string): Promise<void> {
  const moved = await smartBuildManagerProxy.changeLocalCacheDirectory(folder)
  if (isLeft(moved)) throw new Error(moved.left)
}

/** The folder in which the maker's tool keeps what it has downloaded, and what the member may do with it. */
export function useSmartBuildCache() {
  const [facts, setFacts] = useState<CacheFacts>({ folder: null, bytes: null, isBusy: false })
  const [work, setWork] = useState<'moving' | 'clearing' | null>(null)
  const { tellSaved } = useSaveSettings()
  const notify = useNotify()

  const learn = (news: Partial<CacheFacts>) => setFacts((known) => ({ ...known, ...news }))

  useEffect(() => {
    const countNow = () => void count().then(learn, report('cacheSize'))
    readFolder().then(learn, report('cacheFolder'))
    countNow()
    smartBuildManagerProxy.isProcessRunning().then((isBusy) => learn({ isBusy }), report('isProcessRunning'))
    return smartBuildManagerProxy.processFinish(() => {
      learn({ isBusy: false })
      countNow()
    })
  }, [])

  async function move(folder: string): Promise<void> {
    setWork('moving')
    const [moved] = await Promise.allSettled([moveCache(folder), sleep(SHORTEST_WAIT_MS)])
    if (moved.status === 'fulfilled') {
      await readFolder().then(learn, report('cacheFolder'))
      tellSaved()
    } else {
      report('moveCache')(moved.reason)
      notify.warn(t('setting.cacheStorageManagement.failureMove'))
    }
    setWork(null)
  }
  async function clear(): Promise<void> {
    setWork('clearing')
    const isCleared = await smartBuildManagerProxy.clearLocalCacheDirectory().catch(report('clearCache'))
    // Some of it may be gone also when not all of it could be removed.
    await count().then(learn, report('cacheSize'))
    if (isCleared) {
      notify.success(t('setting.cacheStorageManagement.clearCacheCompleted'))
      await sleep(SHORTEST_WAIT_MS)
    } else {
      notify.warn('The local cache could not be cleared')
    }
    setWork(null)
  }
  return { ...facts, work, move, clear }
}
