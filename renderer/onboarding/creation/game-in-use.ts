import { fetchBuildListWithoutVersionId } from '../../../shared/api/builds/operations.ts'
import { fetchChannelList } from '../../../shared/api/channels/operations.ts'
import type { Channel } from '../../../shared/api/channels/records.ts'
import { fetchTrackList } from '../../../shared/api/tracks/operations.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { everyPage, once } from '../../foundation/backend/backend.ts'
import type { OfGame } from '../../foundation/backend/backend.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import type { BegunSetup } from './begun-setup.ts'

/** Whether others follow the channel or may see it. The member follows it anyway. */
const hasPeople = ({ member_count = 0, viewers, groups }: Channel, userId: string): boolean =>
  member_count > 1 || (groups ?? []).length > 0 || (viewers ?? []).some(({ user_id }) => user_id !== userId)

/** Whether somebody has worked with the game since the set-up stopped. The hub may have been closed for weeks. */
export async function isInUse(
  { channelIds, trackIds, asked }: BegunSetup,
  { userId, ...game }: OfGame & { userId: string },
): Promise<Reply<boolean>> {
  const [builds, channels, tracks] = await Promise.all([
    once(fetchBuildListWithoutVersionId)({ ...game, queryParams: { offset: 0, limit: 1 } }),
    everyPage(once(fetchChannelList))({ ...game, withGroup: true, withViewer: true }),
    everyPage(once(fetchTrackList))(game),
  ])
  if (isLeft(builds)) return builds
  if (isLeft(channels)) return channels
  if (isLeft(tracks)) return tracks
  // A new game may already have a default channel, which everybody follows.
  const added = channels.right.filter(({ is_default }) => !is_default)
  const unknown = [
    ...added.filter(({ id }) => !channelIds.includes(id)).map(({ name }) => ({ name, channelId: undefined })),
    ...tracks.right
      .filter(({ id, is_default }) => !is_default && !trackIds.includes(id))
      .map(({ name, channel_id }) => ({ name, channelId: channel_id })),
  ]
  // If the hub ended before the answer came, its own last channel or track is not in the notes.
  const isOwn = ({ name, channelId }: (typeof unknown)[number]) =>
    unknown.length === 1 && name === asked?.name && channelId === asked.channelId
  return right(
    builds.right.data.length > 0 ||
      !unknown.every(isOwn) ||
      added.some((channel) => hasPeople(channel, userId)),
  )
}
