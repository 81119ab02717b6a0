import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { generatePath, useLocation, useNavigate } from 'react-router'

import { useMember } from '../../foundation/state/state.ts'
import { useLatestSelectedChannel } from '../../page-shell/game-choice/latest-channel.tsx'
import { gameChannelPath } from '../../foundation/vocabulary/hub-routes.ts'
import { useChannelDetail } from '../../page-shell/data/channels.ts'
import { useSubscribedEvent } from '../../page-shell/events/events.ts'
import { useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { useSubscribedChannels } from '../../page-shell/shared-state/subscribed-channels.ts'
import { useIdenticalBuildLayer } from '../identical-build-layer.ts'
import { removeRevokedBuilds, takeLostChannels } from './revoked-builds.ts'
import type { RevocationOrder } from './revoked-builds.ts'

const none: readonly RevocationOrder[] = []

/** Carries out the studio's orders of the open game, and takes the member out of the channels that are lost. */
export function RevokedBuilds(): null {
  const { userRemoteUninstallBuild: orders } = useSubscribedEvent()
  const past = orders?.messageHistories?.data ?? none
  const live = orders?.messages ?? none
  const actionApis = useIdenticalBuildLayer()?.actionApis
  useEffect(() => {
    if (actionApis && past.length + live.length > 0)
      removeRevokedBuilds({ past, live, actionApis }).catch(console.error)
  }, [actionApis, past, live])

  const { namespace } = useMember()
  const gameId = useSelectedGame().game?.id ?? ''
  const { data: channels, isFetching, fetchData } = useSubscribedChannels()
  const { latestSelectedChannel, setLatestSelectedChannel } = useLatestSelectedChannel()
  const { pathname } = useLocation()
  const navigate = useNavigate()
  const client = useQueryClient()
  const forgetChannels = useEffectEvent(async (told: readonly RevocationOrder[], isPast: boolean) => {
    const followed = [...channels.distribution, ...channels.playtest, ...channels.archived]
    const lost = await takeLostChannels(told)
    const gone = lost.filter((id) => followed.some((channel) => channel.id === id))
    if (gone.length === 0) return
    void fetchData({ namespace, gameId })
    if (gone.some((id) => latestSelectedChannel.includes(id))) setLatestSelectedChannel('')
    if (!isPast) void client.invalidateQueries({ queryKey: useChannelDetail.key })
    // Whoever is told while the page is open may read on.
    else if (gone.some((id) => pathname.includes(id)))
      void navigate(generatePath(gameChannelPath.discover, { gameId }))
  })
  useEffect(() => {
    if (!isFetching && past.length > 0) forgetChannels(past, true).catch(console.error)
  }, [isFetching, past])
  useEffect(() => {
    if (!isFetching && live.length > 0) forgetChannels(live, false).catch(console.error)
  }, [isFetching, live])
  return null
}
