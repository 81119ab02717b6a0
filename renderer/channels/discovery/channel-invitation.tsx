import { useEffect, useEffectEvent } from 'react'

import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import type { GameKey } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useChannelDetail, useChannelSubscriber } from '../../page-shell/data/channels.ts'
import { usePendingRedirectCommand } from '../../page-shell/links/links.ts'
import { t } from '../../texts/texts.ts'
import {
  ChannelInvitationDialog,
  ChannelInvitationNotGrantedAccessDialog,
} from '../header/membership-dialogs.tsx'
import { useMembership, useOpenChannel } from '../use-membership.ts'
import { useJoinedChannels } from './use-joined-channels.ts'

/** Handles a link with which somebody has shared a channel. */
export function ChannelInvitation(game: GameKey) {
  const { redirectCommand: link, setRedirectCommand, isLeftToPage } = usePendingRedirectCommand()
  // Called from here and not in `Invitation`, which is gone as soon as the member accepts.
  const { join } = useMembership()
  if (!isLeftToPage || !link?.channelId || link.gameId !== game.gameId) return null
  const forget = () => void setRedirectCommand((pending) => (pending === link ? null : pending))
  return <Invitation key={link.channelId} {...game} channelId={link.channelId} join={join} onEnd={forget} />
}

interface InvitationProps extends GameKey {
  channelId: string
  join: ReturnType<typeof useMembership>['join']
  onEnd(): void
}

/** Asks the member to subscribe. If they already have, the channel opens. */
function Invitation({ join, onEnd, ...place }: InvitationProps) {
  const { user } = useMember()
  const { data: channel, error } = useChannelDetail(place)
  const subscribers = useAnswer(useChannelSubscriber(), place)
  const { joined, isLoading } = useJoinedChannels()
  const openChannel = useOpenChannel()
  const notify = useNotify()

  // Both are checked: the backend returns only the first subscribers, and the member's own list may be a minute old.
  const isJoined =
    joined.has(place.channelId) || subscribers.data?.data.some(({ user_id }) => user_id === user.userId)
  const isKnown = channel && !isLoading && subscribers.data
  const isGone = error !== null && matchHTTPError(error, StatusCodes.NOT_FOUND)

  const open = useEffectEvent(() => {
    onEnd()
    if (channel) openChannel(channel)
  })
  const giveUp = useEffectEvent(() => {
    onEnd()
    notify.warn(t('AppComponent.subscribeRedirect.channel.notFound'))
  })
  useEffect(() => {
    if (isKnown && isJoined) open()
    if (isGone) giveUp()
  }, [isKnown, isJoined, isGone])

  if (error && matchHTTPError(error, StatusCodes.ACCESS_FORBIDDEN)) {
    return <ChannelInvitationNotGrantedAccessDialog onClose={onEnd} />
  }
  if (!isKnown || isJoined) return null
  return (
    <ChannelInvitationDialog
      channelName={channel.name}
      onSubmit={() => {
        onEnd()
        join(channel, { isElsewhere: true })
      }}
      onClose={onEnd}
    />
  )
}

const { matchHTTPError } = ExtendedFetchErrorsHelper
