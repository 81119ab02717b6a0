import { useMemo, useState } from 'react'
import type { ComponentProps, ReactNode } from 'react'
import { useSearchParams } from 'react-router'

import type { Track } from '../../../shared/api/tracks/records.ts'
import { useWasSeen } from '../../foundation/hooks/hooks.ts'
import { useMember } from '../../foundation/state/state.ts'
import { ONBOARDING_TOUR_STEPS, useOnboardingTourStep } from '../../foundation/tour/tour.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { GameInstallationCard, InstallationView } from '../../installation/installation.ts'
import { useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { usePlatforms } from '../../page-shell/shared-state/platforms.ts'
import styles from './channel-frame.module.css'
import type { OpenChannel } from './open-channel.ts'

type CardProps = ComponentProps<typeof InstallationView>

interface TrackCardsProps {
  open: OpenChannel
  /** Props that the page adds to the card of a track. */
  describe?(track: Track): Partial<Pick<CardProps, 'playtestReport' | 'actionOverride' | 'disableBrowse'>>
}

/** This many cards open without a noticeable delay. */
const FIRST_CARDS = 24

/** Far enough that the next cards are ready when the member scrolls or tabs to them. */
const AHEAD_PX = 1000

interface NearbyCardProps {
  track: Track
  /** Draws the full card even if it is far from the window. */
  isNeeded: boolean
  children: ReactNode
}

/**
 * A card only shows the track's name until the member comes near it, since a full card reads its build from the
 * studio. It then stays complete.
 */
function NearbyCard({ track, isNeeded, children }: NearbyCardProps) {
  const [place, wasNear] = useWasSeen({ aheadPx: AHEAD_PX })
  const [wasNeeded, setWasNeeded] = useState(isNeeded)
  if (isNeeded && !wasNeeded) setWasNeeded(true)
  if (wasNear || wasNeeded) return children
  return (
    <div ref={place}>
      <GameInstallationCard>
        <p className={styles.name}>{track.name}</p>
      </GameInstallationCard>
    </div>
  )
}

/** One card for each track, once it is known what is installed for that track. The page does the layout. */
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
    const isLinked = search.get('trackId') === track.id
    const isLinkedTo = (wish: 'play' | 'download') => isLinked && isSubscribed && search.get(wish) === 'true'
    return (
      token && (
        <NearbyCard
          key={track.id}
          track={track}
          // The card of an installed build also repairs or removes it, even out of sight.
          isNeeded={index < FIRST_CARDS || isLinked || token.control !== null}
        >
          <InstallationView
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
            isHighlighted={isLinked}
            isHighlightedTour={index === 0 && currentTourStep === ONBOARDING_TOUR_STEPS.INDIVIDUAL_TRACK}
            isAutoPlay={isLinkedTo('play')}
            isAutoDownload={isLinkedTo('download')}
            roles={user.roles}
            clickDataThreeDots={
              isPlaytest
                ? CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_TRACK_THREE_DOTS
                : CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_TRACK_THREE_DOTS
            }
            trackForceUpdate={tracks.readAgain}
            {...describe?.(track)}
          />
        </NearbyCard>
      )
    )
  })
}
