import { useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'

import { useAccessChannels, useChannelDetail } from '../../page-shell/data/channels.ts'
import { useChannelAccess, useGroupsWithAccess, usePeopleWithAccess } from './channel-access.ts'

/** The channels' own records count those who may see them, and so do lists of channels. */
const readers = [
  usePeopleWithAccess,
  useGroupsWithAccess,
  useChannelAccess,
  useChannelDetail,
  useAccessChannels,
]

/** For when somebody may see a channel, or no longer. */
export function useReadAccessAgain(): () => void {
  const client = useQueryClient()
  return useCallback(() => {
    for (const { key } of readers) void client.invalidateQueries({ queryKey: key })
  }, [client])
}
