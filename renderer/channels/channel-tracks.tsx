import { useCallback, useMemo } from 'react'
import { useSearchParams } from 'react-router'

import type { ChannelDetail } from '../../shared/api/channels/records.ts'
import { useAnswer } from '../foundation/backend/backend.ts'
import { useMember } from '../foundation/state/state.ts'
import { ONBOARDING_TOUR_STEPS, useOnboardingTourStep } from '../foundation/tour/tour.ts'
import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { useCardAPISubscription } from '../installation-orchestration/installation-orchestration.ts'
import { InstallationView } from '../installation/installation.ts'
import { useTracksOfChannel } from '../page-shell/data/tracks.ts'
import { useSelectedGame } from '../page-shell/game-choice/game-choice.ts'
import { useChannelManagement } from '../page-shell/shared-state/channel-management.ts'
import { t } from '../texts/texts.ts'
import { EmptyState, FailedState, LoadingState } from '../widgets/screen/screen.ts'
import styles from './channels.module.css'

interface ChannelTracksProps {
  channel: ChannelDetail
  isSubscribed: boolean
}

/** One card for each track of the channel. */
export function ChannelTracks({ channel, isSubscribed }: ChannelTracksProps) {
  const { namespace, user } = useMember()
  const { game } = useSelectedGame()
  const { platforms } = useChannelManagement()
  const { currentTourStep } = useOnboardingTourStep()
  const [search] = useSearchParams()
  const { id: channelId, game_id: gameId } = channel
  const tracks = useAnswer(useTracksOfChannel(), { namespace, gameId, channelId })
  const trackIds = tracks.data.map(({ id }) => id)
  const tokens = useCardAPISubscription({ query: 'byTrackIds', gameId, trackIds })
  const { fetchData } = tracks
  const readAgain = useCallback(
    () => void fetchData({ namespace, gameId, channelId }),
    [fetchData, namespace, gameId, channelId],
  )
  const gameInfo = useMemo(() => game && { namespace, game }, [namespace, game])

  if (tracks.error) return <FailedState error={tracks.error.error} label="Tracks" onRefresh={readAgain} />
  if (!gameInfo || !tokens || (tracks.isFetching && trackIds.length === 0)) return <LoadingState />
  if (trackIds.length === 0) return <EmptyState title={t('noTrackAvailable.message')} />
  return (
    <div className={styles.cards}>
      {tracks.data.map((track, index) => {
        const token = tokens.get(track.id)
        const isCalled = search.get('trackId') === track.id
        return (
          token && (
            <InstallationView
              key={track.id}
              token={token}
              gameInfo={gameInfo}
              track={track}
              channel={channel}
              destinationId={track.builds[0]?.build_id ?? null}
              platform={platforms.data.find(({ id }) => id === track.platform_id) ?? null}
              subscribed={isSubscribed}
              actionDisabled={!isSubscribed}
              disableBrowse={false}
              isVersionPage={false}
              isDeleteAction={false}
              isHighlighted={isCalled}
              isHighlightedTour={index === 0 && currentTourStep === ONBOARDING_TOUR_STEPS.INDIVIDUAL_TRACK}
              isAutoPlay={isCalled && isSubscribed && search.get('play') === 'true'}
              roles={user.roles}
              clickDataThreeDots={CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_TRACK_THREE_DOTS}
              trackForceUpdate={readAgain}
            />
          )
        )
      })}
    </div>
  )
}
