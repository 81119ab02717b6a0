/*
 * Shows one distribution channel with its tabs and the dialogs for creating playtests.
 * `ChannelFrame` gets the callbacks that open those dialogs and calls its function child with the
 * open channel, which then flows down to the tabs, the track cards and the dialogs. Which dialog
 * is open is plain component state, so it is lost when the page is mounted anew for another
 * channel. The member's roles come from shared state and decide about the statistics tab and the
 * card for adding a track.
 */
import { useState } from 'react'
import { useParams } from 'react-router'

import { isAdminUser, isPowerUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { t } from '../../texts/texts.ts'
import { EmptyState, FailedState, LoadingState, Tabs } from '../../widgets/screen/screen.ts'
import { AddTrackCard } from '../add-track/add-track-card.tsx'
import { AddTrackDialog } from '../add-track/add-track-dialog.tsx'
import { ChannelFrame, TrackCards } from '../channel-frame/channel-frame.tsx'
import type { OpenChannel } from '../channel-frame/channel-frame.tsx'
import {
  CreatePlaytestDialog,
  CreateScheduledPlaytestDialog,
} from '../playtest-creation/playtest-creation.ts'
import { ChannelStatisticsTab } from '../statistics/channel-statistics-tab.tsx'
import styles from './distribution.module.css'

/** The page of a distribution channel. The key closes open dialogs when the member goes to another channel. */
export const DistributionPage = () => <OneChannel key={useParams().channelId} />

function OneChannel() {
  // One value instead of two flags, so both creation dialogs can never be open together. It sits
  // above the frame because the frame's callbacks set it, while the frame's child draws the
  // dialog.
  const [newPlaytest, setNewPlaytest] = useState<'quick' | 'scheduled' | null>(null)
  const close = () => setNewPlaytest(null)
  return (
    <ChannelFrame
      onClickCreatePlaytest={() => setNewPlaytest('quick')}
      onClickCreateScheduledPlaytest={() => setNewPlaytest('scheduled')}
    >
      {(open) => (
        <>
          <Distribution open={open} />
          {newPlaytest === 'quick' && <CreatePlaytestDialog channel={open.channel} onClose={close} />}
          {newPlaytest === 'scheduled' && (
            <CreateScheduledPlaytestDialog channel={open.channel} onClose={close} />
          )}
        </>
      )}
    </ChannelFrame>
  )
}

/**
 * The statistics tab is listed for everybody but hidden from members who are not administrators.
 */
function Distribution({ open }: { open: OpenChannel }) {
  const { roles } = useMember().user
  return (
    <Tabs
      className={styles.tabs}
      tabContentContainerClassName={styles.content}
      tabs={[
        {
          id: 'tracks',
          title: t('AppComponent.distribution.tab.tracks'),
          gaClickData: CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_TRACKS_TAB,
          content: <Tracks open={open} />,
        },
        {
          id: 'statistics',
          title: t('AppComponent.distribution.tab.statistics'),
          gaClickData: CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_STATISTICS_TAB,
          isHideTab: !isAdminUser(roles),
          content: <ChannelStatisticsTab channel={open.channel} />,
        },
      ]}
    />
  )
}

function Tracks({ open }: { open: OpenChannel }) {
  const { channel, isSubscribed } = open
  const { list, tokens, hasFailed, readAgain } = open.tracks
  const { roles } = useMember().user
  const [isAdding, setIsAdding] = useState(false)
  // Needs all four at once: a subscriber with a power user's role, in a channel that is neither
  // archived nor the default one.
  const mayAdd = isSubscribed && !channel.archived && isPowerUser(roles) && !channel.is_default

  // Comes before the loading check, since a failed first read also has no list and would otherwise
  // look as if it were still loading. If a later read fails while a list is present, this line
  // does not replace the list.
  if (!list && hasFailed) return <FailedState title="Tracks could not be read" onRefresh={readAgain} />
  // The cards wait for the tokens as well as the list. An empty list is truthy and passes on to
  // the next check.
  if (!list || !tokens) return <LoadingState />
  // Somebody who may add a track sees the card for adding one here instead of the empty state.
  if (list.length === 0 && !mayAdd) return <EmptyState title={t('noTrackAvailable.message')} />
  return (
    <div className={styles.cards}>
      <TrackCards open={open} />
      {mayAdd && <AddTrackCard channel={channel} onClick={() => setIsAdding(true)} />}
      {isAdding && (
        <AddTrackDialog channel={channel} onAddedNewTrack={readAgain} onClose={() => setIsAdding(false)} />
      )}
    </div>
  )
}
