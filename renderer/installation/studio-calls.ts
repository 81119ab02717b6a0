/** Requests of the cards to the studio's backend. */
import { deleteGameBuild } from '../../shared/api/builds/operations.ts'
import { createChannelMetric } from '../../shared/api/tenant-manager/operations.ts'
import type { NewChannelMetric } from '../../shared/api/tenant-manager/records.ts'
import type { Unsubscribe } from '../../shared/core/events.ts'
import { isRight, right } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import type { APIAsyncParam } from '../../shared/request/api-param.ts'
import { actIfStill, nullIfMissing, once } from '../foundation/backend/backend.ts'
import { formatNumberToDuration } from '../foundation/dates/dates.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import {
  downloadManagerProxy,
  downloadTelemetryProxy,
  playTelemetryProxy,
  smartBuildManagerProxy,
} from '../foundation/proxies/proxies.ts'
import {
  addOrUpdatePlayTelemetry,
  fetchDefaultArguments,
} from '../installation-orchestration/installation-orchestration.ts'
import type { BuildBinding } from '../installation-orchestration/installation-orchestration.ts'
import { manifestOf } from './card-builds.ts'
import type { DestinationBuild } from './card-builds.ts'
import { areSameStatuses } from './track-menu/build-statuses.ts'
import { fetchBuildRecord } from './view/build-record.ts'

interface OfMember {
  apiAsyncParam: APIAsyncParam
  namespace: string
  userId: string
}

const isSameToMembers = (seen: DestinationBuild, now: DestinationBuild): boolean =>
  seen.build.build_name === now.build.build_name &&
  areSameStatuses(statusesOf(seen), statusesOf(now)) &&
  (manifestOf(seen) !== null || manifestOf(now) === null)

const statusesOf = ({ build }: DestinationBuild) =>
  build.build_statuses?.map(({ cli_option }) => cli_option) ?? []

export type StudioCalls = ReturnType<typeof makeStudioCalls>

interface Moment {
  datetime: string
  gameId: string
  buildId: string
}

export function makeStudioCalls({ apiAsyncParam, namespace, userId }: OfMember) {
  /** Controls whose game was started from a card of a channel. */
  const played = new Set<string>()
  /** Default launch arguments by build id, as last read from the studio. */
  const told = new Map<string, string>()

  async function sendTimeSince(
    metric_name: NewChannelMetric['metric_name'],
    { datetime, gameId, buildId }: Moment,
    channelId: string,
  ): Promise<void> {
    const seconds = Math.round((Date.now() - Date.parse(datetime)) / 1000)
    if (!(seconds > 0)) return
    const value = formatNumberToDuration(seconds)
    const attributes = { game_id: gameId, build_id: buildId, channel_id: channelId, user_id: userId }
    const bodyParams = { metric_name, value, attributes }
    await once(createChannelMetric)({ apiAsyncParam, namespace, bodyParams })
  }

  async function endPlay(controlId: string): Promise<void> {
    if (!played.delete(controlId)) return
    const begun = await playTelemetryProxy.getTelemetryByControlId(controlId)
    if (begun) await sendTimeSince('user_play_time', begun, begun.channelId)
  }

  return {
    userId,
    /** Call it when a download is complete, before the record of its start is replaced. */
    async reportDownload(controlId: string, channelId: string): Promise<void> {
      const begun = await downloadTelemetryProxy.getTelemetryByControlId(controlId)
      if (begun) await sendTimeSince('user_build_download_time', begun, channelId)
    },
    async notePlay({ controlId, criteria }: BuildBinding, channelId: string): Promise<void> {
      played.add(controlId)
      const { gameId, buildId } = criteria
      await addOrUpdatePlayTelemetry({ controlId, gameId, buildId, channelId, userId })
    },
    /** Reports how long games were played, no matter which card has started them. */
    followPlays(): Unsubscribe {
      const end = ({ id }: { id: string }) => void endPlay(id).catch(reportTo('[installation] / endPlay'))
      const stops = [downloadManagerProxy.executeFinish(end), smartBuildManagerProxy.executeFinish(end)]
      return () => stops.forEach((stop) => stop())
    },
    /** The build's default launch arguments. If they cannot be read, returns the last known ones. */
    async fetchLaunchArguments(
      binding: BuildBinding,
      known?: string | null,
    ): Promise<Result<unknown, string>> {
      const { buildId } = binding.criteria
      const caller = { apiAsyncParam, namespace }
      const found = await fetchDefaultArguments({ binding }, caller, { isUrgent: true })
      if (isRight(found)) told.set(buildId, found.right)
      const toUse = told.get(buildId) ?? known ?? null
      return toUse === null ? found : right(toUse)
    },
    /**
     * Refuses if a colleague has renamed the build, changed its statuses or uploaded its files since the card was
     * shown.
     */
    deleteBuild(gameId: string, seen: DestinationBuild) {
      const { id: buildId, game_version_id: versionId } = seen.build
      const build = { apiAsyncParam, namespace, gameId, buildId }
      return actIfStill({
        // A missing build is not an error here: the deletion itself returns the backend's message for it.
        read: () => nullIfMissing(fetchBuildRecord)(build),
        isStill: (now) => now === null || isSameToMembers(seen, now),
        act: () => once(deleteGameBuild)({ ...build, versionId }),
      })
    },
  }
}
