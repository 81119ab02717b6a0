import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { isOvertaken } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useAddTrackBuild, useCreateTrack } from '../../page-shell/data/tracks.ts'
import { t } from '../../texts/texts.ts'
import { useReadChannelAgain } from '../use-read-channel-again.ts'

interface NewTrack {
  name: string
  platformId: number
  /** Undefined for a track without a build. */
  buildId: string | undefined
}

interface NewTrackOptions {
  channel: ChannelDetail
  /** Called when the track was created, and again when it has got its build. */
  onAdded(): void
  /** Called when everything has worked, or when a colleague has changed the channel so that it takes no track. */
  onDone(): void
}

/** Adds a track to a channel. If only setting its build has failed, the next try does not create another track. */
export function useNewTrack({ channel, onAdded, onDone }: NewTrackOptions) {
  const { namespace } = useMember()
  const creating = useCreateTrack()
  const setting = useAddTrackBuild()
  const [trackId, setTrackId] = useState<string | null>(null)
  const readAgain = useReadChannelAgain()
  const notify = useNotify()
  const game = { namespace, gameId: channel.game_id }

  async function create({ name, platformId }: NewTrack): Promise<string | null> {
    const fields = { name, platform_id: platformId, channel_id: channel.id }
    const created = await creating.mutate(
      { ...game, ...fields },
      {
        onError(failure) {
          notify.failure(failure)
          if (!isOvertaken(failure)) return
          void readAgain(channel)
          onDone()
        },
      },
    )
    if (!created || isLeft(created)) return null
    setTrackId(created.right.id)
    onAdded()
    return created.right.id
  }

  async function add(track: NewTrack): Promise<void> {
    const id = trackId ?? (await create(track))
    if (!id) return
    if (track.buildId) {
      const head = { ...game, trackId: id, before: undefined, build_id: track.buildId }
      const set = await setting.mutate(head, { onError: notify.failure })
      if (!set || isLeft(set)) return
      onAdded()
    }
    notify.success(t('AppComponent.track.createTrack.success', { name: track.name }))
    onDone()
  }
  return { add, isAdding: creating.isLoading || setting.isLoading, isThere: trackId !== null }
}
