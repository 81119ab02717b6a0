import { useEffect, useEffectEvent } from 'react'
import { useLocation } from 'react-router'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { linkToChannel } from '../../foundation/vocabulary/hub-routes.ts'
import { useNavigateFromHere } from '../../page-shell/hooks/navigate-from-here.ts'
import { t } from '../../texts/texts.ts'

/** Everything about a channel that the sidebar shows. */
const listed = ({ name, archived, public: isPublic, external_share, playtest }: ChannelDetail) =>
  JSON.stringify([name, archived, isPublic, external_share, playtest?.state])

interface Known {
  /** The record that the backend has just returned. */
  channel: ChannelDetail | undefined
  isGone: boolean
  /** The record that the sidebar shows. */
  followed: ChannelDetail | null
  readFollowed(): void
}

/**
 * Reacts when a colleague renames, archives or deletes the open channel: reloads the sidebar, and moves the page to
 * the channel's new address. An archived channel is announced, since the member would not know why all buttons are
 * disabled.
 */
export function useMovedChannel({ channel, isGone, followed, readFollowed }: Known): void {
  const navigate = useNavigateFromHere()
  const { pathname, search } = useLocation()
  const notify = useNotify()

  const follow = useEffectEvent((now: ChannelDetail) => {
    if (followed && listed(followed) !== listed(now)) readFollowed()
    const { to, state } = linkToChannel(now)
    // If the member has archived the channel here, this page has already moved and shown the message.
    if (to === pathname || !navigate({ pathname: to, search }, { state, replace: true })) return
    if (now.archived && followed?.archived === false)
      notify.info(t('AppComponent.channelSetting.archiveChannel.success', { name: now.name }))
  })
  useEffect(() => {
    if (channel) follow(channel)
  }, [channel])

  const forget = useEffectEvent(() => followed && readFollowed())
  useEffect(() => {
    if (isGone) forget()
  }, [isGone])
}
