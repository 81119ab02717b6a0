/** Makes the build the head of its track. */
import { isLeft } from '../../../../shared/core/result.ts'
import { updateTrackHeadBuildAndPostDiffRequestWithRetry } from '../../../page-shell/data/calls/head-build.ts'
import { createTrackOnce, fetchTrackByIdWithRetry } from '../../../page-shell/data/calls/tracks.ts'
import { isUnanswered } from '../../../page-shell/data/calls/studio-reach.ts'
import type { BegunUpload, UploadTools } from '../upload-records.ts'

type Track = BegunUpload['track']

const ownId = (track: Track): string | null => ('trackId' in track ? track.trackId : null)

/** Returns the track as "wanted" again if it is unknown whether the studio has created it. */
async function findTrack(upload: BegunUpload, tools: UploadTools): Promise<Track> {
  const { target, track } = upload
  if (track.is !== 'wanted') return track
  let wanted = track
  const { name, channelId: channel_id, platformId: platform_id, before } = track
  const { namespace, gameId } = target
  const made = await createTrackOnce({
    apiAsyncParam: tools.apiAsyncParam,
    namespace,
    gameId,
    name,
    channel_id,
    platform_id,
    before,
    onBegin(known) {
      wanted = { ...track, before: [...known], askedMs: Date.now() }
      return tools.keep({ ...upload, track: wanted })
    },
  })
  if (isUnanswered(made)) return wanted
  return isLeft(made) ? { is: 'refused', trackId: null } : { is: 'made', trackId: made.right.id }
}

/**
 * Each step is noted before the next one, so that a reloaded page can continue from there. If the track has already
 * had this upload's build as its head and now has another one, a colleague has replaced it, and theirs stays.
 */
export async function giveToTrack(upload: BegunUpload, tools: UploadTools): Promise<Track> {
  const { namespace, gameId, buildId } = upload.target
  const track = await findTrack(upload, tools)
  const trackId = ownId(track)
  if (track.is === 'refused' || !trackId) return track
  await tools.keep({ ...upload, track })

  const place = { apiAsyncParam: tools.apiAsyncParam, namespace, gameId, trackId }
  const now = await fetchTrackByIdWithRetry(place)
  const refused: Track = { is: 'refused', trackId, isNew: track.is === 'made' }
  if (isLeft(now)) return refused
  const [headBefore = null, ...earlier] = now.right.builds.map(({ build_id }) => build_id)
  if (headBefore === buildId) return track.is === 'chosen' ? { ...track, isHead: true } : track
  // An existing build may have been the head long before this upload.
  const wasGiven = track.is !== 'chosen' || track.isHead
  if (wasGiven && earlier.includes(buildId)) return track
  // A colleague has given the new track a build, or it is a colleague's track with the same name.
  if (track.is === 'made' && headBefore) return refused
  const changed: Track = track.is === 'made' ? track : { is: 'changed', trackId, headBefore }
  await tools.keep({ ...upload, track: changed })
  const heads = { oldNimbrelBuildId: headBefore, newNimbrelBuildId: buildId }
  const set = await updateTrackHeadBuildAndPostDiffRequestWithRetry({ ...place, ...heads })
  return isLeft(set) ? { ...refused, headBefore } : changed
}

/** True if the studio has changed the track although its answer got lost. */
export async function isDeliveredAfterAll(
  { target, track }: BegunUpload,
  tools: UploadTools,
): Promise<boolean> {
  if (track.is !== 'refused' || !track.trackId || track.headBefore === undefined) return false
  const { namespace, gameId, buildId } = target
  const place = { apiAsyncParam: tools.apiAsyncParam, namespace, gameId, trackId: track.trackId }
  const now = await fetchTrackByIdWithRetry(place)
  return !isLeft(now) && now.right.builds[0]?.build_id === buildId
}
