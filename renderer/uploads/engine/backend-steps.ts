/** The steps of an upload in the backend, and those that take them back. Each gives a result, and none asks the member. */
import { cancelUpload, deleteUploadedBuild } from '../../../shared/api/build-info/operations.ts'
import { BuildInfoStatusEnum } from '../../../shared/api/build-info/records.ts'
import { FlagHelper } from '../../../shared/api/builds/flags.ts'
import { deleteGameBuild } from '../../../shared/api/builds/operations.ts'
import { cancelUpload as cancelSmartUpload } from '../../../shared/api/smart-builds/operations.ts'
import { SmartBuildInfoStatusEnum } from '../../../shared/api/smart-builds/records.ts'
import { addTrackBuild, createTrack, deleteTrack } from '../../../shared/api/tracks/operations.ts'
import { deleteGameVersion } from '../../../shared/api/versions/operations.ts'
import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, left, mapRight, right, rightOrNull } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { is5xx } from '../../../shared/request/status-codes.ts'
import { once, retried } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { fileLogger } from '../../foundation/logging/page-logger.ts'
import {
  postAppendFlagBuildWithRetry,
  postBuildMetadataWithRetry,
  postBuildWithRetry,
} from '../../page-shell/data/calls/builds.ts'
import { updateTrackHeadBuildAndPostDiffRequestWithRetry } from '../../page-shell/data/calls/head-build.ts'
import type { Reply } from '../../page-shell/data/calls/in-bulk.ts'
import {
  fetchBuildInfoStatusWithRetry,
  getSmartBuildManifestStatus,
} from '../../page-shell/data/calls/manifests.ts'
import { fetchTrackByIdWithRetry } from '../../page-shell/data/calls/tracks.ts'
import { createVersion } from '../../page-shell/data/records/new-version.ts'
import type { CreationFailure, NewPlatform } from '../../page-shell/data/records/new-version.ts'
import type { EmptyBuild, Remains, UploadKind, UploadTarget } from './upload-records.ts'

interface OfGame extends Caller {
  namespace: string
  gameId: string
}

interface NewBuild extends OfGame {
  newBuildId: string
  /** Blank for none. */
  newBuildName: string
  platform: NewPlatform
  isSmart: boolean
}

const failed = (kind: CreationFailure['kind']) => left({ kind, errorMessage: '' })

const createBuildIn = (versionId: string, build: NewBuild) =>
  postBuildWithRetry(build.apiAsyncParam, build.namespace, build.gameId, versionId, {
    build_id: build.newBuildId,
    game_version_id: versionId,
    platform_name: build.platform.name,
    platform_architecture: build.platform.architecture,
  })

/** By this mark the backend and every hub know which installer takes the build. */
export const markAsSmart = (game: OfGame, { id: buildId, game_version_id: versionId }: EmptyBuild) =>
  postAppendFlagBuildWithRetry({ ...game, versionId, buildId, flag: FlagHelper.hasSmartBuild })

async function markAndName(made: EmptyBuild, build: NewBuild): Promise<Result<CreationFailure, EmptyBuild>> {
  const { apiAsyncParam, namespace, gameId, newBuildName } = build
  const { id, game_version_id: versionId } = made
  if (build.isSmart && isLeft(await markAsSmart({ apiAsyncParam, namespace, gameId }, made))) {
    return failed('CREATE_BUILD_FAILED')
  }
  if (newBuildName.trim() !== '') {
    const name = { build_id: id, key: 'build-name', value: newBuildName }
    const named = await postBuildMetadataWithRetry(apiAsyncParam, namespace, gameId, versionId, id, name)
    if (isLeft(named)) return failed('CREATE_BUILD_METADATA_FAILED')
  }
  return right(made)
}

export async function createNewBuildWithExistingVersion({
  versionId,
  ...build
}: NewBuild & { versionId: string }): Promise<Result<CreationFailure, EmptyBuild>> {
  const made = await createBuildIn(versionId, build)
  return isLeft(made) ? failed('CREATE_BUILD_FAILED') : markAndName(made.right, build)
}

/** A version that gets no build does not stay. */
export async function createNewBuildWithNewVersionString({
  versionString,
  onVersion,
  ...build
}: NewBuild & {
  versionString: string
  onVersion(versionId: string): void
}): Promise<Result<CreationFailure & { remains?: Remains }, EmptyBuild>> {
  const { apiAsyncParam, namespace, gameId } = build
  const version = await createVersion({ apiAsyncParam, namespace, gameId, versionString })
  if (isLeft(version)) return version
  onVersion(version.right)
  const made = await createBuildIn(version.right, build)
  if (!isLeft(made)) return markAndName(made.right, build)
  const removed = await removeVersion({ apiAsyncParam, namespace, gameId, gameVersionId: version.right })
  const remains = isUnanswered(removed) ? 'everything' : 'nothing'
  return left({ kind: 'CREATE_BUILD_FAILED', errorMessage: '', remains })
}

/** The studio could not be reached, or does not work just now. */
function isOutOfReach(reply: Reply<unknown>): boolean {
  if (!isLeft(reply)) return false
  const { load } = reply.left
  return (
    load.sign === 'FetchErrorNetwork' || (load.sign === 'FetchErrorWithResponse' && is5xx(load.data.code))
  )
}

/** Also when nobody is signed in any more: only another attempt can tell. */
export const isUnanswered = (reply: Reply<unknown>): boolean =>
  isOutOfReach(reply) || (isLeft(reply) && reply.left.load.sign === 'MissingSessionError')

type OfBuild = OfGame & { buildId: string }

const { AVAILABLE, UPLOADING } = BuildInfoStatusEnum
const { BUILD_READY, BUILD_UPLOADING, BUILD_NOT_READY } = SmartBuildInfoStatusEnum

async function readStatus({
  type,
  ...build
}: OfBuild & { type: UploadKind }): Promise<Reply<string | null | undefined>> {
  return type === 'smartbuild'
    ? mapRight(await getSmartBuildManifestStatus(build), ({ status_string: status }) => status)
    : mapRight(await fetchBuildInfoStatusWithRetry(build), (info) => info?.status)
}

const isReady = (status: unknown) => status === AVAILABLE || status === BUILD_READY
const mayBecomeReady = (status: unknown) =>
  status === UPLOADING || status === BUILD_UPLOADING || status === BUILD_NOT_READY

const STATUS_PAUSE_MS = 2000

interface Patience {
  patienceMs?: number
  clock: Clock
  signal?: AbortSignal
}

/**
 * The backend takes a moment after the last file. Whoever has patience also waits until it can be reached again. Null when
 * nobody can tell: the files may all be there.
 */
export async function waitForBuildStatusAvailable(
  build: OfBuild & { type: UploadKind },
  { patienceMs = 0, clock, signal }: Patience,
): Promise<boolean | null> {
  let end = clock.now() + patienceMs
  let status = await readStatus(build)
  while (isOutOfReach(status) || mayBecomeReady(rightOrNull(status))) {
    if (isOutOfReach(status)) end = clock.now() + patienceMs
    if (clock.now() >= end || signal?.aborted) break
    await sleep(STATUS_PAUSE_MS, clock, signal)
    status = await readStatus(build)
  }
  return isUnanswered(status) ? null : isReady(rightOrNull(status))
}

type OfTrack = OfBuild & { trackId: string }

/** Gives the build that was the head until now. */
export async function setHeadForExistingTrack({
  buildId,
  ...place
}: OfTrack): Promise<Reply<{ headBefore: string | null }>> {
  const track = await fetchTrackByIdWithRetry(place)
  if (isLeft(track)) return track
  const headBefore = track.right.builds[0]?.build_id ?? null
  const changed = await updateTrackHeadBuildAndPostDiffRequestWithRetry({
    ...place,
    oldNimbrelBuildId: headBefore,
    newNimbrelBuildId: buildId,
  })
  return mapRight(changed, () => ({ headBefore }))
}

/** Another member may have changed the head in the hours that an upload took, and theirs stays. */
export async function giveHeadBack(place: OfTrack & { headBefore: string }): Promise<Reply<unknown>> {
  const { headBefore, buildId, ...track } = place
  const now = await fetchTrackByIdWithRetry(track)
  if (isLeft(now) || now.right.builds[0]?.build_id !== buildId) return now
  return setHeadForExistingTrack({ ...track, buildId: headBefore })
}

interface NewTrack extends OfBuild {
  channelId: string
  platformId: number
  /** An empty one gets a name that no other track has. */
  buildChannelName: string
}

export async function setHeadForNewTrack({
  channelId,
  platformId,
  buildChannelName,
  buildId,
  ...game
}: NewTrack): Promise<Reply<{ trackId: string }>> {
  const track = await retried(createTrack)({
    ...game,
    name: buildChannelName || crypto.randomUUID(),
    platform_id: platformId,
    channel_id: channelId,
  })
  if (isLeft(track)) return track
  const { id: trackId } = track.right
  const added = await retried(addTrackBuild)({ ...game, trackId, build_id: buildId })
  return mapRight(added, () => ({ trackId }))
}

export const removeNewlyCreatedTrack = (track: OfGame & { trackId: string }) => once(deleteTrack)(track)

function logRemoval(info: string, removed: object): void {
  fileLogger({ scope: '[removeNewVersionNewBuild] / UploadTaskHelper', message: { info, ...removed } })
}

/** Its builds go with it. */
async function removeVersion(version: OfGame & { gameVersionId: string }): Promise<Reply<unknown>> {
  const removed = await once(deleteGameVersion)(version)
  const { namespace, gameId, gameVersionId } = version
  if (!isLeft(removed)) {
    logRemoval('Successfully deleted game version', { namespace, gameId, gameVersionId })
  }
  return removed
}

async function removeBuild(build: OfBuild & { versionId: string }): Promise<Reply<unknown>> {
  const removed = await once(deleteGameBuild)(build)
  const { namespace, gameId, buildId, versionId } = build
  if (!isLeft(removed)) {
    logRemoval('Successfully deleted game build', { namespace, gameId, buildId, versionId })
  }
  return removed
}

/** What has arrived of the files goes, too. */
async function cancelUploadBuild({ buildId, ...game }: OfBuild): Promise<Reply<unknown>> {
  const { apiAsyncParam, namespace, gameId: appId } = game
  const cancelled = await retried(cancelUpload)({ ...game, buildId })
  await retried(deleteUploadedBuild)({ apiAsyncParam, namespace, appId, versionId: buildId })
  return cancelled
}

/** Takes back what was made for an upload. A build that was there before stays, without files. */
export function removeNewVersionNewBuild(caller: Caller, target: UploadTarget): Promise<Reply<unknown>> {
  const { made, type, namespace, gameId, buildId, versionId } = target
  const game = { ...caller, namespace, gameId }
  switch (made) {
    case 'version and build':
      return removeVersion({ ...game, gameVersionId: versionId })
    case 'build':
      return removeBuild({ ...game, versionId, buildId })
    case 'nothing':
      return type === 'smartbuild'
        ? retried(cancelSmartUpload)({ ...game, buildId })
        : cancelUploadBuild({ ...game, buildId })
  }
}
