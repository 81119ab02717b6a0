import { useEffect, useEffectEvent } from 'react'
import { useLocation } from 'react-router'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { linkToChannel } from '../../foundation/vocabulary/hub-routes.ts'
import { useNavigateFromHere } from '../../page-shell/hooks/navigate-from-here.ts'
import { t } from '../../texts/texts.ts'

/** What the sidebar shows of a channel. */
const listed = ({ name, archived, public: isPublic, external_share, playtest }: ChannelDetail) =>
  JSON.stringify([name, archived, isPublic, external_share, playtest?.state])

interface Known {
  /** As the backend has it now. */
  channel: ChannelDetail | undefined
  isGone: boolean
  /** As the sidebar has it. */
  followed: ChannelDetail | null
  readFollowed(): void
}

/**
 * A colleague has renamed the open channel, archived or deleted it: the sidebar hears of it, and the page goes to where the
 * channel stands now. Without a word, the member would find all buttons at rest and not know why.
 */
export function useMovedChannel({ channel, isGone, followed, readFollowed }: Known): void {
  const navigate = useNavigateFromHere()
  const { pathname, search } = useLocation()
  const notify = useNotify()

  const follow = useEffectEvent((now: ChannelDetail) => {
    if (followed && listed(followed) !== listed(now)) readFollowed()
    const { to, state } = linkToChannel(now)
    // Who has archived it here is led there, and told, already.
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
