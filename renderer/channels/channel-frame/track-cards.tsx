import { useMemo } from 'react'
import type { ComponentProps } from 'react'
import { useSearchParams } from 'react-router'

import type { Track } from '../../../shared/api/tracks/records.ts'
import { useMember } from '../../foundation/state/state.ts'
import { ONBOARDING_TOUR_STEPS, useOnboardingTourStep } from '../../foundation/tour/tour.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { InstallationView } from '../../installation/installation.ts'
import { useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { usePlatforms } from '../../page-shell/shared-state/platforms.ts'
import type { OpenChannel } from './open-channel.ts'

type CardProps = ComponentProps<typeof InstallationView>

interface TrackCardsProps {
  open: OpenChannel
  /** What the page adds to the card of a track. */
  describe?(track: Track): Partial<Pick<CardProps, 'playtestReport' | 'actionOverride' | 'disableBrowse'>>
}

/** One card for each track, as soon as it is known what is installed for it. The page lays them out. */
export function TrackCards({ open, describe }: TrackCardsProps) {
  const { channel, isSubscribed, tracks } = open
  const { namespace, user } = useMember()
  const { game } = useSelectedGame()
  const platforms = usePlatforms()
  const { currentTourStep } = useOnboardingTourStep()
  const [search] = useSearchParams()
  const gameInfo = useMemo(() => game && { namespace, game }, [namespace, game])
  const isPlaytest = channel.type === 'playtest'

  if (!gameInfo) return null
  return tracks.list?.map((track, index) => {
    const token = tracks.tokens?.get(track.id)
    const isCalled = search.get('trackId') === track.id
    const isCalledTo = (wish: 'play' | 'download') => isCalled && isSubscribed && search.get(wish) === 'true'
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
          isAutoPlay={isCalledTo('play')}
          isAutoDownload={isCalledTo('download')}
          roles={user.roles}
          clickDataThreeDots={
            isPlaytest
              ? CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_TRACK_THREE_DOTS
              : CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_TRACK_THREE_DOTS
          }
          trackForceUpdate={tracks.readAgain}
          {...describe?.(track)}
        />
      )
    )
  })
}
