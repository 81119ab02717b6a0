import { useMemo } from 'react'

import { useSubscribedChannels } from '../../page-shell/shared-state/subscribed-channels.ts'

/** The ids of all channels in the open game to which the member has subscribed. */
export function useJoinedChannels(): { joined: ReadonlySet<string>; isLoading: boolean } {
  const { data, isLoading } = useSubscribedChannels()
  const joined = useMemo(() => {
    const channels = [...data.distribution, ...data.playtest, ...data.archived]
    return new Set(channels.map(({ id }) => id))
  }, [data])
  return { joined, isLoading }
}
