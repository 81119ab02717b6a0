/** Keeps looking for a newer release while the hub runs, fetches it, and tells the member that it is there. */
import { useEffect, useEffectEvent } from 'react'

import { repeat, systemClock } from '../../../shared/core/clock.ts'
import { isErrorRecord } from '../../../shared/core/errors.ts'
import {
  CheckUpdate5xxError,
  CheckUpdateNetworkError,
  DownloadUpdate5xxError,
  DownloadUpdateNetworkError,
} from '../../../shared/frame/updater/errors.ts'
import { UICustomizationHelper, useUICustomization } from '../../foundation/customization/customization.tsx'
import { provided } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { desktopNotificationProxy, selfUpdaterProxy } from '../../foundation/proxies/proxies.ts'
import { CurrentNamespace, getAppSetting, useAppState } from '../../foundation/state/state.ts'
import { useHubUpdate } from './hub-update.ts'
import type { HubUpdate } from './hub-update.ts'

const CHECK_INTERVAL_MS = 300_000

/** What goes by itself, such as a network that comes up after the hub. */
const PASSING: readonly string[] = [
  CheckUpdate5xxError.signature,
  CheckUpdateNetworkError.signature,
  DownloadUpdate5xxError.signature,
  DownloadUpdateNetworkError.signature,
]
const RETRY_INTERVAL_MS = 30_000

function useWorker(): HubUpdate {
  const [update, forgetError] = useHubUpdate()
  const { phase, error } = update
  const { selfUpdateDone } = useAppState().app
  const productLabel = UICustomizationHelper.getProductLabel(useUICustomization())
  // Until then the update screen decides.
  const isLooking = CurrentNamespace.useBorrowFromContext() !== null && selfUpdateDone

  const isFirstLook = isLooking && phase === 'unchecked' && !error
  useEffect(() => {
    if (isFirstLook) selfUpdaterProxy.checkForUpdate().catch(reportTo('[selfUpdate] / check'))
  }, [isFirstLook])

  const lookAgain = useEffectEvent(() => {
    // What has failed is tried again, or one lost connection would keep updates away until the next start.
    forgetError()
    if (phase === 'upToDate') selfUpdaterProxy.checkForUpdate().catch(reportTo('[selfUpdate] / check'))
  })
  useEffect(
    () => (isLooking ? repeat(systemClock, CHECK_INTERVAL_MS, () => lookAgain()) : undefined),
    [isLooking],
  )

  // A hub that starts with the machine, and with nobody there, would otherwise never get to its nightly updates.
  const isHeldUp = !selfUpdateDone && error !== null && PASSING.includes(error.load.sign)
  useEffect(() => {
    if (!isHeldUp) return
    return repeat(systemClock, RETRY_INTERVAL_MS, async () => {
      const found = await selfUpdaterProxy.checkForUpdate().catch(reportTo('[selfUpdate] / check'))
      if (found && !isErrorRecord(found)) forgetError()
    })
  }, [isHeldUp, forgetError])

  const isWanted = phase === 'available' && !error
  useEffect(() => {
    if (isWanted) selfUpdaterProxy.downloadUpdate().catch(reportTo('[selfUpdate] / download'))
  }, [isWanted])

  // At the start, the update screen installs it at once.
  const isWaiting = phase === 'downloaded' && selfUpdateDone
  const announce = useEffectEvent(async () => {
    const { enableHubAutoUpdate } = await getAppSetting()
    await desktopNotificationProxy.showNotification({
      title: `${productLabel} new update available`,
      // Without automatic updates a restart alone installs nothing.
      ...(enableHubAutoUpdate && { body: 'Please restart the app.' }),
    })
  })
  useEffect(() => {
    if (isWaiting) announce().catch(reportTo('[selfUpdate] / announce'))
  }, [isWaiting])

  return update
}

/** The update of the hub itself, for the screens that offer it. */
export const [SelfUpdateWorkerProvider, useSelfUpdateWorker] = provided<HubUpdate>(useWorker, {
  phase: 'unsupported',
  version: null,
  fraction: null,
  error: null,
})
