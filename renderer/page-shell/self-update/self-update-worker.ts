/** Looks for newer releases while the hub runs, downloads them and notifies the member. */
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

/** Errors that often pass, for example because the network becomes available only after the hub has started. */
const PASSING: readonly string[] = [
  CheckUpdate5xxError.signature,
  CheckUpdateNetworkError.signature,
  DownloadUpdate5xxError.signature,
  DownloadUpdateNetworkError.signature,
]
const RETRY_INTERVAL_MS = 30_000

const check = () => selfUpdaterProxy.checkForUpdate().catch(reportTo('[selfUpdate] / check'))

function useWorker(): HubUpdate {
  const [update, forgetError] = useHubUpdate()
  const { phase, error } = update
  const { selfUpdateDone } = useAppState().app
  const isSignedIn = CurrentNamespace.useBorrowFromContext() !== null

  // Until the update screen is done, it decides when to check.
  useChecks(isSignedIn && selfUpdateDone, update, forgetError)
  useRetries(!selfUpdateDone && error !== null && PASSING.includes(error.load.sign), forgetError)

  const isWanted = phase === 'available' && !error
  useEffect(() => {
    if (isWanted) selfUpdaterProxy.downloadUpdate().catch(reportTo('[selfUpdate] / download'))
  }, [isWanted])

  // During the start, the update screen installs the release at once, so there is no notification.
  useAnnouncement(phase === 'downloaded' && selfUpdateDone)
  return update
}

/** Checks at once, and then every five minutes. */
function useChecks(isLooking: boolean, { phase, error }: HubUpdate, forgetError: () => void): void {
  const isFirst = isLooking && phase === 'unchecked' && !error
  useEffect(() => {
    if (isFirst) void check()
  }, [isFirst])

  const checkAgain = useEffectEvent(() => {
    // Clear the error so that failed downloads are retried. Otherwise one lost connection would stop updates until the
    // next start.
    forgetError()
    if (phase === 'upToDate') void check()
  })
  useEffect(
    () => (isLooking ? repeat(systemClock, CHECK_INTERVAL_MS, () => checkAgain()) : undefined),
    [isLooking],
  )
}

/**
 * Retries while an error keeps the update screen open. A hub that starts with the machine may have nobody there to
 * click.
 */
function useRetries(isHeldUp: boolean, forgetError: () => void): void {
  useEffect(() => {
    if (!isHeldUp) return
    return repeat(systemClock, RETRY_INTERVAL_MS, async () => {
      const found = await check()
      if (found && !isErrorRecord(found)) forgetError()
    })
  }, [isHeldUp, forgetError])
}

function useAnnouncement(isWaiting: boolean): void {
  const productLabel = UICustomizationHelper.getProductLabel(useUICustomization())
  const announce = useEffectEvent(async () => {
    const { enableHubAutoUpdate } = await getAppSetting()
    await desktopNotificationProxy.showNotification({
      title: `${productLabel} new update available`,
      // Without automatic updates, a restart doesn't install the release.
      ...(enableHubAutoUpdate && { body: 'Please restart the app.' }),
    })
  })
  useEffect(() => {
    if (isWaiting) announce().catch(reportTo('[selfUpdate] / announce'))
  }, [isWaiting])
}

/** The state of the hub's own update, for the screens that offer it. */
export const [SelfUpdateWorkerProvider, useSelfUpdateWorker] = provided<HubUpdate>(useWorker, {
  phase: 'unsupported',
  version: null,
  fraction: null,
  error: null,
})
