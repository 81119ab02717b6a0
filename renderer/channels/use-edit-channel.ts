import { useQueryClient } from '@tanstack/react-query'

import type { ChannelDetail } from '../../shared/api/channels/records.ts'
import type { HookError } from '../foundation/backend/backend.ts'
import { useMember } from '../foundation/state/state.ts'
import { useChannelDetail, useUpdateChannel } from '../page-shell/data/channels.ts'

interface Callbacks {
  onSuccess?(channel: ChannelDetail): void
  onError?(error: HookError): void
}

/**
 * Changes a few fields of a channel. The backend takes whole records, so they are laid over the newest one that is
 * known here: an older one would take back what was changed since, by this member or by others.
 */
export function useEditChannel() {
  const { namespace } = useMember()
  const client = useQueryClient()
  const { mutate, isLoading } = useUpdateChannel()

  function edit(channel: ChannelDetail, changes: Partial<ChannelDetail>, callbacks: Callbacks = {}): void {
    const ofChannel = { queryKey: [...useChannelDetail.key, { channelId: channel.id }] }
    const known = client.getQueriesData<ChannelDetail>(ofChannel).flatMap(([, record]) => record ?? [])
    const newest = [...known, channel].reduce((one, other) =>
      other.updated_at > one.updated_at ? other : one,
    )
    const changed = { ...newest, ...changes }
    void mutate(
      { namespace, gameId: channel.game_id, channelId: channel.id, bodyParams: changed },
      {
        onSuccess() {
          client.setQueriesData<ChannelDetail>(ofChannel, (record) => record && { ...record, ...changes })
          callbacks.onSuccess?.(changed)
        },
        onError: callbacks.onError,
      },
    )
  }
  return { edit, isLoading }
}
