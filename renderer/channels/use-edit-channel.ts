import { useQueryClient } from '@tanstack/react-query'

import { fetchChannelById, updateChannel } from '../../shared/api/channels/operations.ts'
import type { ChannelDetail } from '../../shared/api/channels/records.ts'
import { isLeft, right } from '../../shared/core/result.ts'
import { editNow, mutation, once } from '../foundation/backend/backend.ts'
import type { Caller, HookError, Repairable } from '../foundation/backend/backend.ts'
import { useMember } from '../foundation/state/state.ts'
import { useChannelDetail } from '../page-shell/data/channels.ts'
import { useReadChannelAgain } from './use-read-channel-again.ts'

interface Edit {
  /** The fields as the member has seen them. */
  begun: Partial<ChannelDetail>
  wanted: Partial<ChannelDetail>
}

interface EditOfChannel extends Edit, Caller, Repairable {
  namespace: string
  gameId: string
  channelId: string
}

/** The backend takes whole records: who is missing among the viewers may not see the channel any more. */
const useSendEdit = mutation(
  ({ begun, wanted, onRepaired, ...channel }: EditOfChannel) =>
    editNow<ChannelDetail, Partial<ChannelDetail>, ChannelDetail>({
      read: () => once(fetchChannelById)({ ...channel, withGroup: true, withViewer: true }),
      begun,
      wanted,
      kept: { ...channel, record: `channel ${channel.channelId}`, onRepaired },
      async write(bodyParams) {
        const reply = await once(updateChannel)({ ...channel, bodyParams })
        return isLeft(reply) ? reply : right(bodyParams)
      },
    }),
  { gives: 'reply' },
)

interface Callbacks {
  onSuccess?(channel: ChannelDetail): void
  onError?(error: HookError): void
}

/** Changes a few fields of a channel, and leaves the others as colleagues have made them meanwhile. */
export function useEditChannel() {
  const { namespace } = useMember()
  const client = useQueryClient()
  const readAgain = useReadChannelAgain()
  const { mutate, isLoading } = useSendEdit()

  function edit(channel: ChannelDetail, { begun, wanted }: Edit, callbacks: Callbacks = {}): void {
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
          // It may have failed for what a colleague has done.
          void readAgain(channel)
          callbacks.onError?.(error)
        },
      },
    )
  }
  return { edit, isLoading }
}
