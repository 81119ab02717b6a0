/*
 * Starts the onboarding tour in the game that the member opened last. `takeTour` looks up that
 * game, and `findFilter` finds out which steps to leave out. Only when both are known does it
 * store the filter, set the tour to number 1 and open the game's channels page. Otherwise it
 * changes nothing and resolves to `false`.
 */
import { generatePath, matchPath, useNavigate } from 'react-router'

import { isLeft } from '../../shared/core/result.ts'
import { useFilterTourStep, useMember } from '../foundation/state/state.ts'
import { useOnboardingTourStep } from '../foundation/tour/tour.ts'
import { gameChannelPath, gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { useTrackList } from '../page-shell/data/tracks.ts'
import {
  LastOpenNamespaceGameHelper,
  useLatestSelectedChannel,
} from '../page-shell/game-choice/game-choice.ts'
import { useSubscribedChannels } from '../page-shell/shared-state/subscribed-channels.ts'

/** Leads the member around the game that they opened last, past steps that have nothing to point at. */
export function useTakeTour() {
  const { user, namespace } = useMember()
  const { data: followed, isFetching } = useSubscribedChannels()
  const { latestSelectedChannel } = useLatestSelectedChannel()
  const { updateFilterTourStep } = useFilterTourStep()
  const { setCurrentTourNumber } = useOnboardingTourStep()
  const tracks = useTrackList()
  const navigate = useNavigate()

  // Resolves to null when the track request gives no usable answer, which keeps `takeTour` from
  // starting.
  async function findFilter(gameId: string) {
    const [first] = followed.distribution
    if (!first) return { removedChannel: true, removedTrack: true, removeTrackContainer: true }
    // The channel in the last selected path wins; if that path doesn't match the channel route,
    // the first followed channel is used.
    const latest = matchPath(gameChannelPath.distribution, latestSelectedChannel)?.params.channelId
    const channelId = latest ?? first.id
    // A single row is enough to tell whether the channel has tracks.
    const found = await tracks.fetchData({ namespace, gameId, channelId, limit: 1, offset: 0 })
    if (!found || isLeft(found)) return null
    const hasNoTrack = found.right.data.length === 0
    return { removedChannel: false, removedTrack: hasNoTrack, removeTrackContainer: false }
  }

  async function takeTour(): Promise<boolean> {
    const place = { namespace, userId: user.userId }
    const gameId = (await LastOpenNamespaceGameHelper.getNamespaceSelectedGame(place))?.gameId
    const filter = gameId ? await findFilter(gameId) : null
    if (!gameId || !filter) return false
    updateFilterTourStep(filter)
    setCurrentTourNumber(1)
    void navigate(generatePath(gamePath.channels, { gameId }))
    return true
  }
  return { takeTour, isBusy: isFetching || tracks.isFetching }
}
