import { useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'

import { fetchChannelById } from '../../../shared/api/channels/operations.ts'
import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { isRight } from '../../../shared/core/result.ts'
import { retried } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useMember } from '../../foundation/state/state.ts'
import { useAccessChannels, useChannelDetail } from '../../page-shell/data/channels.ts'
import { isRefusedWith } from '../../page-shell/data/calls/studio-reach.ts'
import { useChannelAccess, useGroupsWithAccess, usePeopleWithAccess } from './channel-access.ts'

const readers = [usePeopleWithAccess, useGroupsWithAccess, useChannelAccess, useChannelDetail]

/** Reloads everything that shows who may see the channel. Call it after a change. */
export function useReadAccessAgain({ id: channelId, game_id: gameId }: ChannelDetail): () => void {
  const client = useQueryClient()
  const { namespace } = useMember()
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  return useCallback(() => {
    for (const { key } of readers) void client.invalidateQueries({ queryKey: key })

    /** Updates this channel's row on the access page. Reloading the whole list could take many requests. */
    async function countAgain() {
      const asked = { apiAsyncParam, namespace, gameId, channelId, withGroup: true, withViewer: true }
      const channel = await retried(fetchChannelById)(asked)
      if (isRight(channel)) useAccessChannels.changeRow(client, channelId, channel.right)
      // A colleague has deleted the channel.
      else if (isRefusedWith(channel, 404)) void client.invalidateQueries({ queryKey: useAccessChannels.key })
    }
    if (client.getQueryCache().find({ queryKey: useAccessChannels.key, exact: false })) void countAgain()
  }, [client, apiAsyncParam, namespace, gameId, channelId])
}
