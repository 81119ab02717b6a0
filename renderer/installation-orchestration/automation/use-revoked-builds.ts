import { useQueryClient } from '@tanstack/react-query'
import { useCallback, useEffect, useEffectEvent } from 'react'
import { generatePath, useLocation, useNavigate } from 'react-router'

import { fetchChannelById } from '../../../shared/api/channels/operations.ts'
import { sleep, systemClock } from '../../../shared/core/clock.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import { retried } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useMember } from '../../foundation/state/state.ts'
import { gameChannelPath } from '../../foundation/vocabulary/hub-routes.ts'
import { useChannelDetail } from '../../page-shell/data/channels.ts'
import { useSubscribedEvent } from '../../page-shell/events/events.ts'
import { useLatestSelectedChannel, useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { useSubscribedChannels } from '../../page-shell/shared-state/subscribed-channels.ts'
import { useIdenticalBuildLayer } from '../identical-build-layer.ts'
import { readReply } from './read-reply.ts'
import { removeRevokedBuilds, takeLostChannels } from './revoked-builds.ts'
import type { CheckLost, RevocationOrder } from './revoked-builds.ts'

const fetchChannel = retried(fetchChannelById)

const PAUSE_MS = 60_000

const none: readonly RevocationOrder[] = []

interface Orders {
  /** Orders from the event history. */
  past: readonly RevocationOrder[]
  /** Orders that have arrived while the game was open. */
  live: readonly RevocationOrder[]
  checkLost: CheckLost
}

/** Removes builds that the studio has revoked, and takes channels that the member has lost out of the sidebar. */
export function RevokedBuilds(): null {
  const { userRemoteUninstallBuild: orders } = useSubscribedEvent()
  const past = orders?.messageHistories?.data ?? none
  const live = orders?.messages ?? none
  const checkLost = useCheckLost()
  useRemovals({ past, live, checkLost })
  useLostChannels({ past, live, checkLost })
  return null
}

function useCheckLost(): CheckLost {
  const { namespace } = useMember()
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const openGameId = useSelectedGame().game?.id ?? ''
  return useCallback(
    async ({ game_id: gameId, payload: { channel_id: channelId } }) => {
      const channel = { namespace, gameId: gameId ?? openGameId, channelId }
      // With a time limit, since the orders are carried out one after another.
      const caller = { apiAsyncParam: APIAsyncParam.withAnswerLimit(apiAsyncParam) }
      const found = readReply(await fetchChannel({ ...caller, ...channel }))
      return found && found === 'gone'
    },
    [apiAsyncParam, namespace, openGameId],
  )
}

function useRemovals({ past, live, checkLost }: Orders): void {
  const actionApis = useIdenticalBuildLayer()?.actionApis
  useEffect(() => {
    if (!actionApis || past.length + live.length === 0) return
    const life = new AbortController()
    async function carryOut(orders: Parameters<typeof removeRevokedBuilds>[0]): Promise<void> {
      while (!life.signal.aborted && !(await removeRevokedBuilds(orders)))
        await sleep(PAUSE_MS, systemClock, life.signal)
    }
    carryOut({ past, live, checkLost, actionApis }).catch(reportTo('[RemoteUninstall] / remove'))
    return () => life.abort()
  }, [actionApis, past, live, checkLost])
}

function useLostChannels({ past, live, checkLost }: Orders): void {
  const { namespace } = useMember()
  const gameId = useSelectedGame().game?.id ?? ''
  const { data: channels, isFetching, fetchData } = useSubscribedChannels()
  const { latestSelectedChannel, setLatestSelectedChannel } = useLatestSelectedChannel()
  const { pathname } = useLocation()
  const navigate = useNavigate()
  const client = useQueryClient()
  const forgetChannels = useEffectEvent(async (told: readonly RevocationOrder[], isPast: boolean) => {
    const followed = [...channels.distribution, ...channels.playtest, ...channels.archived]
    const lost = await takeLostChannels(told, checkLost)
    const gone = lost.filter((id) => followed.some((channel) => channel.id === id))
    if (gone.length === 0) return
    void fetchData({ namespace, gameId })
    if (gone.some((id) => latestSelectedChannel.includes(id))) setLatestSelectedChannel('')
    if (!isPast) void client.invalidateQueries({ queryKey: useChannelDetail.key })
    // If the channel is lost while its page is open, the member may read on.
    else if (gone.some((id) => pathname.includes(id)))
      void navigate(generatePath(gameChannelPath.discover, { gameId }))
  })
  useEffect(() => {
    if (!isFetching && past.length > 0)
      forgetChannels(past, true).catch(reportTo('[RemoteUninstall] / forgetPast'))
  }, [isFetching, past])
  useEffect(() => {
    if (!isFetching && live.length > 0)
      forgetChannels(live, false).catch(reportTo('[RemoteUninstall] / forgetLive'))
  }, [isFetching, live])
}
