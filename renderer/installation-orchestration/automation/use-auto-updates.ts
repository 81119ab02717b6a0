/** Runs the automatic updates while a game is open, and shows their state. */
import { useEffect, useRef } from 'react'

import { systemClock } from '../../../shared/core/clock.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { formatNumberToDuration } from '../../foundation/dates/dates.ts'
import { useNewest } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { getAppSetting, useMember } from '../../foundation/state/state.ts'
import { useCreateChannelMetric } from '../../page-shell/data/tenant.ts'
import { useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { useIdenticalBuildLayer } from '../identical-build-layer.ts'
import { useRecordStores } from '../cache/persisted-maps.ts'
import { startAutoUpdates } from './auto-updates.ts'
import { describeFailedUpdate } from './failed-update.ts'
import { useAutomationTrackPersistor } from './track-wishes.ts'
import type { AutoUpdateHost } from './update-actions.ts'
import { useInsufficientStorageTrack, useTrackAutoUpdateState } from './update-states.ts'

const noWishes = {}

/** The message about a failed update says that the hub retries it then. */
const UNTIL_RETRY_MS = 10_000

function useHost(wishes: ReturnType<AutoUpdateHost['getWishes']>): AutoUpdateHost {
  const { user, namespace } = useMember()
  const storage = useInsufficientStorageTrack()
  const [, setPreparing] = useTrackAutoUpdateState()
  const { mutate: sendMetric } = useCreateChannelMetric({ namespace })
  return {
    getSettings: getAppSetting,
    getWishes: () => wishes,
    checkIsLocked: storage.checkIsLocked,
    lock: (trackId, availableDiskSpace) =>
      void storage.setState((known) => ({ ...known, [trackId]: { availableDiskSpace } })),
    showPreparing: (trackId, isPreparingUpdate, build) =>
      setPreparing((known) => ({
        ...known,
        [trackId]: { trackId, isPreparingUpdate, ...(build && { buildId: build.id }) },
      })),
    sendUpdateTime: (build, gameId, seconds) =>
      sendMetric({
        metric_name: 'user_build_auto_update_time',
        value: formatNumberToDuration(seconds),
        attributes: { game_id: gameId, build_id: build.id, user_id: user.userId },
      }),
  }
}

export function AutoUpdates(): null {
  const { namespace } = useMember()
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const { game: openGame } = useSelectedGame()
  const layer = useIdenticalBuildLayer()
  const stores = useRecordStores()
  const wishes = useAutomationTrackPersistor()?.trackInstallationAutomationConfigsMap ?? noWishes
  const getHost = useNewest(useHost(wishes))
  const notify = useNotify()
  const running = useRef<ReturnType<typeof startAutoUpdates> | null>(null)
  useEffect(() => {
    if (!openGame || !layer || !stores) return
    const caller = { apiAsyncParam, namespace }
    const updates = startAutoUpdates({ clock: systemClock, caller, openGame, layer, stores, getHost })
    running.current = updates
    const stopListening = layer.actionApis.events.subscribe(
      'controlReferenceUpdateFromUpdateFailureJob',
      ({ controlReference }) =>
        void describeFailedUpdate(controlReference, { layer, stores, getHost })
          .then((text) => notify.warn(text, UNTIL_RETRY_MS))
          .catch(reportTo('[AutoUpdateWorker] / tell of a failure')),
    )
    return () => {
      stopListening()
      updates.stop()
    }
  }, [apiAsyncParam, namespace, openGame, layer, stores, getHost, notify])
  useEffect(() => running.current?.lookAgain(), [wishes])
  return null
}
