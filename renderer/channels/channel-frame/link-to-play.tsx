import { useEffect, useEffectEvent } from 'react'
import { useSearchParams } from 'react-router'

import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { t } from '../../texts/texts.ts'
import { SubscribeChannelDialog } from '../header/membership-dialogs.tsx'
import type { useMembership } from '../use-membership.ts'
import type { OpenChannel } from './open-channel.ts'

interface LinkToPlayProps {
  open: OpenChannel
  isFetchingSubscribed: boolean
  membership: ReturnType<typeof useMembership>
}

/**
 * Handles a link that asks to play a track. The track's card starts the game; here we ask the member to subscribe
 * first, or tell them that the track is missing.
 */
export function LinkToPlay({ open, isFetchingSubscribed, membership }: LinkToPlayProps) {
  const { channel, isSubscribed, tracks } = open
  const [search, setSearch] = useSearchParams()
  const isAsked = search.get('play') === 'true'
  const trackId = search.get('trackId')
  const isMissing = isAsked && tracks.isFresh && !tracks.list?.some(({ id }) => id === trackId)
  const notify = useNotify()
  const dropLink = () => setSearch({}, { replace: true })

  const giveUp = useEffectEvent(() => {
    const page = channel.type === 'playtest' ? 'PlaytestPage' : 'DistributionPage'
    const listTrack = tracks.list?.map(({ id, name }) => ({ id, name }))
    fileLogger({
      scope: `[${page}] / autoPlay`,
      type: 'error',
      message: { error: 'Track not found.', trackIdParam: trackId, channelId: channel.id, listTrack },
    })
    notify.warn(t('AppComponent.distributionPage.track.notFound'))
    dropLink()
  })
  useEffect(() => {
    if (isMissing) giveUp()
  }, [isMissing])

  if (!isAsked || isMissing || isSubscribed || isFetchingSubscribed) return null
  return (
    <SubscribeChannelDialog
      channelName={channel.name}
      isBusy={membership.isJoining}
      onSubmit={() => membership.join(channel)}
      onClose={dropLink}
    />
  )
}
