import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { t } from '../../texts/texts.ts'
import { Tabs } from '../../widgets/app/tabs.tsx'
import { EmptyState, FailedState, LoadingState } from '../../widgets/screen/screen.ts'
import { ChannelFrame, TrackCards } from '../channel-frame/channel-frame.tsx'
import type { OpenChannel } from '../channel-frame/channel-frame.tsx'
import styles from './distribution.module.css'

/** A channel that hands out builds, as its subscribers see it. */
export const DistributionPage = () => (
  <ChannelFrame>
    {(open) => (
      <Tabs
        tabContentContainerClassName={styles.content}
        tabs={[
          {
            id: 'tracks',
            title: t('AppComponent.distribution.tab.tracks'),
            gaClickData: CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_TRACKS_TAB,
            content: <Tracks open={open} />,
          },
        ]}
      />
    )}
  </ChannelFrame>
)

function Tracks({ open }: { open: OpenChannel }) {
  const { list, tokens, hasFailed, readAgain } = open.tracks
  if (!list && hasFailed) return <FailedState title="Tracks could not be read" onRefresh={readAgain} />
  if (!list || !tokens) return <LoadingState />
  if (list.length === 0) return <EmptyState title={t('noTrackAvailable.message')} />
  return (
    <div className={styles.cards}>
      <TrackCards open={open} />
    </div>
  )
}
