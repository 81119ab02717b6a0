import { useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'

import { useAccessChannels, useChannelDetail } from '../../page-shell/data/channels.ts'
import { useChannelAccess } from './channel-access.ts'

/** For when somebody may see a channel, or no longer: its own record counts them, and so do lists of channels. */
export function useReadAccessAgain(channelId: string): () => void {
  const client = useQueryClient()
  return useCallback(() => {
    for (const { key } of [useChannelAccess, useChannelDetail])
      void client.invalidateQueries({ queryKey: [...key, { channelId }] })
    void client.invalidateQueries({ queryKey: useAccessChannels.key })
  }, [client, channelId])
}
