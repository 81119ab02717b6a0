/**
 * Removes what an upload has created, and nothing else: colleagues may have added builds of their own. The tracks come
 * first, since the backend deletes no build that a track delivers.
 */
import { cancelUpload, deleteUploadedBuild } from '../../../../shared/api/build-info/operations.ts'
import { deleteGameBuild, fetchBuildList } from '../../../../shared/api/builds/operations.ts'
import { cancelUpload as cancelSmartUpload } from '../../../../shared/api/smart-builds/operations.ts'
import { deleteTrack } from '../../../../shared/api/tracks/operations.ts'
import type { Track } from '../../../../shared/api/tracks/records.ts'
import { deleteGameVersion } from '../../../../shared/api/versions/operations.ts'
import type { Clock } from '../../../../shared/core/clock.ts'
import { isLeft, mapRight, right } from '../../../../shared/core/result.ts'
import { once, retried } from '../../../foundation/backend/backend.ts'
import type { Caller } from '../../../foundation/backend/backend.ts'
import { fileLogger } from '../../../foundation/logging/page-logger.ts'
import { fetchBuildWithRetry } from '../../../page-shell/data/calls/builds.ts'
import { updateTrackHeadBuildAndPostDiffRequestWithRetry } from '../../../page-shell/data/calls/head-build.ts'
import type { Reply } from '../../../page-shell/data/calls/in-bulk.ts'
import { fetchAllTracks } from '../../../page-shell/data/calls/tracks.ts'
import { fetchVersionsNamed } from '../../../page-shell/data/replies/new-version.ts'
import type { BegunUpload, Remains } from '../upload-records.ts'
import { waitForBuildStatusAvailable } from './files.ts'
import { isRefusedWith, isUnanswered } from '../../../page-shell/data/calls/studio-reach.ts'

interface Tools extends Caller {
  clock: Clock
}

/** "later": the studio gave no answer, so it has to be tried again. */
type End = 'done' | 'refused' | 'later'

/** A 404 counts as done: it is already gone. */
function endOf(reply: Reply<unknown>): End {
  if (isUnanswered(reply)) return 'later'
  return isLeft(reply) && !isRefusedWith(reply, 404) ? 'refused' : 'done'
}

const placeOf = ({ target }: BegunUpload, { apiAsyncParam }: Caller) => {
  const { namespace, gameId, buildId } = target
  return { apiAsyncParam, namespace, gameId, buildId }
}

const MAY_BE_OWN_MS = 60_000

/**
 * Whether a new record with the requested name may count as this upload's although its id never arrived. Versions and
 * tracks do not say who made them, so a later one may be a colleague's, and stays.
 */
const isJustAsked = (askedMs = 0): boolean => Date.now() - askedMs < MAY_BE_OWN_MS

/** True also for a track whose creation was requested just now and never confirmed. */
function isMadeFor({ track }: BegunUpload, row: Track): boolean {
  switch (track.is) {
    case 'made':
      return track.trackId === row.id
    case 'refused':
      return track.isNew === true && track.trackId === row.id
    case 'wanted':
      return (
        isJustAsked(track.askedMs) &&
        track.before?.includes(row.id) === false &&
        track.channelId === row.channel_id &&
        track.platformId === row.platform_id &&
        track.name === row.name
      )
    case 'chosen':
    case 'changed':
      return false
  }
}

/** The head that the upload has replaced, or tried to replace. Undefined when it did not get that far. */
const headBeforeOf = ({ track }: BegunUpload): string | null | undefined =>
  'headBefore' in track ? track.headBefore : undefined

/** Gives the track back its newest other build that still exists. Deletes a track that was created for this upload. */
async function freeTrack(row: Track, upload: BegunUpload, tools: Tools): Promise<End> {
  const { buildId, ...game } = placeOf(upload, tools)
  const place = { ...game, trackId: row.id }
  const ids = row.builds.map(({ build_id }) => build_id)
  if (isMadeFor(upload, row) && ids.every((id) => id === buildId)) {
    return endOf(await once(deleteTrack)(place))
  }
  if (ids[0] !== buildId) return 'done'
  const headBefore = headBeforeOf(upload)
  if (headBefore) ids.push(headBefore)
  for (const gameBuildId of new Set(ids.filter((id) => id !== buildId))) {
    const found = await fetchBuildWithRetry({ ...game, gameBuildId })
    if (isUnanswered(found)) return 'later'
    if (isLeft(found)) continue
    const heads = { oldNimbrelBuildId: buildId, newNimbrelBuildId: gameBuildId }
    return endOf(await updateTrackHeadBuildAndPostDiffRequestWithRetry({ ...place, ...heads }))
  }
  return 'refused'
}

/**
 * A build that this upload has created leaves every track, also those to which a colleague has copied it. A build that
 * existed before leaves only the track to which this upload has given it.
 */
async function freeTracks(upload: BegunUpload, tools: Tools): Promise<End> {
  const { track, target } = upload
  const { buildId: _, ...game } = placeOf(upload, tools)
  const tracks = await fetchAllTracks(game)
  if (isLeft(tracks)) return endOf(tracks)
  const ends: End[] = []
  for (const row of tracks.right) {
    const isGiven = headBeforeOf(upload) !== undefined && 'trackId' in track && track.trackId === row.id
    if (target.made !== 'nothing' || isGiven || isMadeFor(upload, row))
      ends.push(await freeTrack(row, upload, tools))
  }
  return ends.find((end) => end === 'later') ?? ends.find((end) => end === 'refused') ?? 'done'
}

/** Deletes the files that have arrived, and tells the studio to expect no more. */
async function removeFiles(upload: BegunUpload, tools: Tools): Promise<End> {
  const { buildId, ...game } = placeOf(upload, tools)
  if (upload.target.type === 'smartbuild')
    return endOf(await retried(cancelSmartUpload)({ ...game, buildId }))
  const cancelled = await retried(cancelUpload)({ ...game, buildId })
  const { gameId: appId, ...namespace } = game
  await retried(deleteUploadedBuild)({ ...namespace, appId, versionId: buildId })
  return endOf(cancelled)
}

function logRemoval(info: string, removed: object): void {
  fileLogger({ scope: '[removeNewVersionNewBuild] / UploadTaskHelper', message: { info, ...removed } })
}

async function removeBuild(upload: BegunUpload, tools: Tools): Promise<End> {
  const { namespace, gameId, buildId, versionId } = upload.target
  // Without a version the build was never created.
  if (!versionId) return 'done'
  const removed = await once(deleteGameBuild)({ ...placeOf(upload, tools), versionId })
  if (!isLeft(removed)) {
    logRemoval('Successfully deleted game build', { namespace, gameId, buildId, versionId })
  }
  return endOf(removed)
}

/** If the page ended before the id of the new version arrived, finds the version by its name. */
async function findVersion({ target, newVersion }: BegunUpload, tools: Tools): Promise<Reply<string | null>> {
  if (target.versionId || !newVersion) return right(target.versionId || null)
  const { namespace, gameId } = target
  const { name: versionString, before, askedMs } = newVersion
  if (!isJustAsked(askedMs)) return right(null)
  const { apiAsyncParam } = tools
  const found = await fetchVersionsNamed({ apiAsyncParam, namespace, gameId, versionString })
  return mapRight(found, (versions) => versions.find(({ id }) => !before.includes(id))?.id ?? null)
}

/** Keeps the version if it contains builds by now. */
async function removeVersion(upload: BegunUpload, tools: Tools): Promise<End> {
  const found = await findVersion(upload, tools)
  if (isLeft(found) || !found.right) return endOf(found)
  const { buildId: _, ...game } = placeOf(upload, tools)
  const version = { ...game, gameVersionId: found.right }
  const builds = await retried(fetchBuildList)({ ...version, queryParams: { offset: 0, limit: 1 } })
  if (isLeft(builds) || builds.right.data.length > 0) return endOf(builds)
  const removed = await once(deleteGameVersion)(version)
  if (!isLeft(removed)) {
    const { namespace, gameId, gameVersionId } = version
    logRemoval('Successfully deleted game version', { namespace, gameId, gameVersionId })
  }
  return endOf(removed)
}

/** Returns what is left. A build that existed before stays, without files. */
export async function removeNewVersionNewBuild(upload: BegunUpload, tools: Tools): Promise<Remains> {
  const { made } = upload.target
  const tracks = await freeTracks(upload, tools)
  if (tracks === 'later') return 'everything'
  const isHead = tracks === 'refused'
  if (made === 'nothing') {
    const emptied = await removeFiles(upload, tools)
    if (emptied === 'later') return 'everything'
    return isHead ? 'head' : 'nothing'
  }
  const removed = await removeBuild(upload, tools)
  if (removed === 'refused') {
    // Otherwise the build would seem to be still uploading.
    await removeFiles(upload, tools)
    return isHead ? 'head' : 'empty build'
  }
  const isLate =
    removed === 'later' || (made === 'version and build' && (await removeVersion(upload, tools)) === 'later')
  return isLate ? 'everything' : 'nothing'
}

/** Keeps a build whose files have all arrived after all, no matter who has uploaded them. */
export async function takeBackUnlessThere(upload: BegunUpload, tools: Tools): Promise<Remains> {
  const { apiAsyncParam, clock } = tools
  const arrival = await waitForBuildStatusAvailable({ apiAsyncParam, ...upload.target }, { clock })
  if (!arrival) return 'everything'
  return arrival === 'there' ? 'nothing' : removeNewVersionNewBuild(upload, tools)
}

/** The member wants it gone, so a build that this upload has created is deleted even if all files have arrived. */
export const takeBack = (upload: BegunUpload, tools: Tools): Promise<Remains> =>
  upload.target.made === 'nothing'
    ? takeBackUnlessThere(upload, tools)
    : removeNewVersionNewBuild(upload, tools)
