import { useQueryClient } from '@tanstack/react-query'

import type { ChannelDetail } from '../../shared/api/channels/records.ts'
import type { Edited, HookError } from '../foundation/backend/backend.ts'
import { useMember } from '../foundation/state/state.ts'
import { useChannelDetail, useUpdateChannel } from '../page-shell/data/channels.ts'
import { useReadChannelAgain } from './use-read-channel-again.ts'

interface Callbacks {
  onSuccess?(channel: ChannelDetail): void
  onError?(error: HookError): void
}

/** Changes some fields of a channel and keeps what colleagues have changed in the others. */
export function useEditChannel() {
  const { namespace } = useMember()
  const client = useQueryClient()
  const readAgain = useReadChannelAgain()
  const { mutate, isLoading } = useUpdateChannel()

  function edit(
    channel: ChannelDetail,
    { begun, wanted }: Edited<Partial<ChannelDetail>>,
    callbacks: Callbacks = {},
  ): void {
    const ofChannel = { queryKey: [...useChannelDetail.key, { channelId: channel.id }] }
    void mutate(
      {
        namespace,
        gameId: channel.game_id,
        channelId: channel.id,
        begun,
        wanted,
        onRepaired: () => readAgain(channel),
      },
      {
        onSuccess(changed) {
          client.setQueriesData<ChannelDetail>(ofChannel, (record) => record && { ...record, ...changed })
          void readAgain(channel)
          callbacks.onSuccess?.(changed)
        },
        onError(error) {
          // The error may be due to a colleague's change, so show the current record.
          void readAgain(channel)
          callbacks.onError?.(error)
        },
      },
    )
  }
  return { edit, isLoading }
}
