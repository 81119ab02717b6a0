/** What the pages of all channels share: the header with its dialogs, and the tracks. */
import { Activity, useEffect, useState } from 'react'
import type { ComponentProps, ReactNode } from 'react'
import { generatePath, useNavigate, useParams } from 'react-router'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { useAIAssistantContext, useMember } from '../../foundation/state/state.ts'
import { gameChannelPath } from '../../foundation/vocabulary/hub-routes.ts'
import { useQueryChannelById } from '../../page-shell/data/channels.ts'
import { useSubscribedChannels } from '../../page-shell/shared-state/subscribed-channels.ts'
import { FailedState, LoadingState, PageBody, TruncatedText } from '../../widgets/screen/screen.ts'
import { ChannelHeader } from '../header/channel-header.tsx'
import { ChannelRevokedAccessDialog } from '../header/membership-dialogs.tsx'
import { ChannelDropArea } from '../places/places.ts'
import { useArchivedChannel } from '../use-archived-channel.ts'
import { useMembership } from '../use-membership.ts'
import { ChannelDialogs } from './channel-dialogs.tsx'
import type { ChannelQuestion } from './channel-dialogs.tsx'
import styles from './channel-frame.module.css'
import { LinkToPlay } from './link-to-play.tsx'
import type { OpenChannel } from './open-channel.ts'
import { LATEST_STABLE_BUILDS_FETCH_INTERVAL, useChannelTracks } from './use-channel-tracks.ts'
import { useMovedChannel } from './use-moved-channel.ts'
import { usePageLoadingLog } from './use-page-loading-log.ts'
import { useSubscriberCount } from './use-subscriber-count.ts'

export { ArchiveChannelDialog } from '../header/membership-dialogs.tsx'
export { useEditChannel } from '../use-edit-channel.ts'
export { useOpenChannel } from '../use-membership.ts'
export type { OpenChannel } from './open-channel.ts'
export { TrackCards } from './track-cards.tsx'

interface ChannelFrameProps extends Pick<
  ComponentProps<typeof ChannelHeader>,
  'onClickCreatePlaytest' | 'onClickCreateScheduledPlaytest'
> {
  children(open: OpenChannel): ReactNode
}

export function ChannelFrame(props: ChannelFrameProps) {
  const { gameId = '', channelId = '' } = useParams()
  return <Channel key={channelId} gameId={gameId} channelId={channelId} {...props} />
}

/** The sidebar has already loaded the subscribed channels, so their pages show at once. */
function useFollowed(channelId: string) {
  const { data, isFetching, isLoading, fetchData } = useSubscribedChannels()
  const all = [...data.distribution, ...data.playtest, ...data.archived]
  return { followed: all.find(({ id }) => id === channelId) ?? null, isFetching, isLoading, fetchData }
}

function Channel(props: ChannelFrameProps & { gameId: string; channelId: string }) {
  const { gameId, channelId, ...frame } = props
  const { namespace } = useMember()
  const question = { namespace, gameId, channelId }
  const read = useQueryChannelById({
    params: { ...question, withGroup: true, withViewer: true },
    everyMs: LATEST_STABLE_BUILDS_FETCH_INTERVAL,
  })
  const { followed, isFetching, isLoading, fetchData } = useFollowed(channelId)
  const tracks = useChannelTracks(gameId, channelId)
  const navigate = useNavigate()
  const channel = read.data ?? followed
  const failure = read.error?.error
  // A 404 means that a colleague has deleted the channel, even if it is still cached.
  const isGone =
    failure !== undefined && ExtendedFetchErrorsHelper.matchHTTPError(failure, StatusCodes.NOT_FOUND)
  useMovedChannel({
    channel: read.data,
    isGone,
    followed,
    readFollowed: () => !isFetching && void fetchData({ namespace, gameId }),
  })
  usePageLoadingLog({
    channel,
    isLoadingChannelById: read.isLoading,
    isRefreshingChannelById: read.isRefreshing,
    isLoadingAllSubscribedChannel: isLoading,
  })

  if (failure && ExtendedFetchErrorsHelper.matchHTTPError(failure, StatusCodes.ACCESS_FORBIDDEN)) {
    return (
      <ChannelRevokedAccessDialog
        onClose={() => {
          tracks.cancelDownloads()
          void fetchData({ namespace, gameId })
          void navigate(generatePath(gameChannelPath.discover, { gameId }))
        }}
      />
    )
  }
  if (failure && (!channel || isGone))
    return <FailedState error={failure} label="Channel" onRefresh={() => void read.refetch()} />
  if (!channel || isLoading) return <LoadingState />

  function refresh() {
    read.hardRefresh()
    void fetchData({ namespace, gameId })
    tracks.readAgain()
  }
  return (
    <>
      {read.isRefreshing && <LoadingState />}
      {/* Only hidden, so that the member returns to the same tab. */}
      <Activity mode={read.isRefreshing ? 'hidden' : 'visible'}>
        <Page
          {...frame}
          open={{ channel, isSubscribed: followed !== null, tracks, refresh }}
          isFetchingSubscribed={isFetching}
        />
      </Activity>
    </>
  )
}

interface PageProps extends ChannelFrameProps {
  open: OpenChannel
  isFetchingSubscribed: boolean
}

function Page({ open, isFetchingSubscribed, children, ...headerActions }: PageProps) {
  const { channel, isSubscribed, tracks, refresh } = open
  const { user } = useMember()
  const membership = useMembership({ onLeft: tracks.cancelDownloads })
  const archived = useArchivedChannel()
  const [question, setQuestion] = useState<ChannelQuestion | null>(null)
  const subscribers = useSubscriberCount(channel, isSubscribed)
  useAssistantView(channel)

  return (
    <PageBody>
      <ChannelHeader
        {...headerActions}
        channel={channel}
        roles={user.roles}
        totalMembers={subscribers.total}
        isChannelSubscribed={isSubscribed}
        isFetchingAllSubscribedChannel={isFetchingSubscribed}
        isJoiningChannel={membership.isJoining || membership.isLeaving || isFetchingSubscribed}
        isUnarchivingChannel={archived.isUnarchiving}
        isFetchingTotalChannelSubscriber={subscribers.isFetching}
        onClickJoin={() => membership.join(channel)}
        onLeaveChannel={() => setQuestion('leave')}
        onClickUnarchive={() => archived.unarchive(channel)}
        onClickDelete={() => setQuestion('delete')}
        onClickSetting={() => setQuestion('settings')}
        onClickShare={() => setQuestion('share')}
        onClickTotalMembers={() => {
          setQuestion('subscribers')
          subscribers.readAgain()
        }}
        onRefreshPage={refresh}
      >
        {channel.description && (
          <div className={styles.description}>
            <TruncatedText text={channel.description} />
          </div>
        )}
      </ChannelHeader>
      {children(open)}
      <ChannelDialogs
        channel={channel}
        question={question}
        ask={setQuestion}
        membership={membership}
        archived={archived}
      />
      <LinkToPlay open={open} isFetchingSubscribed={isFetchingSubscribed} membership={membership} />
      <ChannelDropArea
        channel={channel}
        isDisabled={!isSubscribed || channel.archived || Boolean(channel.playtest)}
        onUploadComplete={tracks.reset}
      />
    </PageBody>
  )
}

/** Tells the assistant which channel the member is looking at. */
function useAssistantView({ name, id }: ChannelDetail): void {
  const { setContext } = useAIAssistantContext()
  useEffect(() => setContext({ type: 'Channel', name, id }), [setContext, name, id])
}
