import { fetchPlatformList } from '../../../shared/api/builds/operations.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { everyPage, retried } from '../../foundation/backend/backend.ts'
import type { OfNamespace } from '../../foundation/backend/backend.ts'
import { describeFailure } from '../../foundation/overlay/overlay.ts'
import { platformHelper } from '../../foundation/platforms/platforms.ts'
import { t } from '../../texts/texts.ts'
import { generateChannelAndTrackInfo } from '../plan/channel-plan.ts'
import type { PlannedChannel } from '../plan/channel-plan.ts'
import { offerPlatforms } from '../plan/offered-platforms.ts'
import type { SetupGameFormState } from '../plan/setup-form.ts'

export interface ChannelToMake extends PlannedChannel {
  /** The platform of each track. */
  platformIds: readonly number[]
}

const UNREADABLE = 'The list of platforms could not be read. Please try again.'

/** Returns a message for the member if the studio no longer has one of the platforms, or if the list cannot be read. */
export async function findChannelsToMake(
  state: SetupGameFormState,
  asked: OfNamespace,
): Promise<Result<string, ChannelToMake[]>> {
  const platforms = await everyPage(retried(fetchPlatformList))(asked)
  if (isLeft(platforms)) {
    const isSignedOut = platforms.left.load.sign === 'MissingSessionError'
    const failure = isSignedOut ? t('gameSetup.createGameConfiguration.saveGameSetup.error') : UNREADABLE
    return left(describeFailure(platforms.left, failure) ?? failure)
  }
  const ids = new Map(offerPlatforms(platforms.right).map(({ value, platformId }) => [value, platformId]))
  const gone = state.platformList.filter(({ value }) => !ids.has(value))
  if (gone.length > 0) {
    const names = gone.map(({ value }) => platformHelper.getPlatformName(value)).join(', ')
    return left(`Your studio no longer has this platform: ${names}. Please take it off in the first step.`)
  }
  const { channelAndTrackInfo } = generateChannelAndTrackInfo(state, platformHelper.getPlatformName)
  return right(
    channelAndTrackInfo.map((channel) => ({
      ...channel,
      platformIds: channel.track.map(({ platform }) => ids.get(platform)!),
    })),
  )
}
