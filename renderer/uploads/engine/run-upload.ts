/**
 * From a folder on this machine to the build that a track delivers. The files take the longest, so the track gets its
 * build as soon as they are on their way; what comes to nothing is taken back.
 */
import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, left, mapRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { formatDatetime } from '../../foundation/dates/dates.ts'
import {
  createNewBuildWithExistingVersion,
  createNewBuildWithNewVersionString,
  giveHeadBack,
  isUnanswered,
  markAsSmart,
  removeNewlyCreatedTrack,
  removeNewVersionNewBuild,
  setHeadForExistingTrack,
  setHeadForNewTrack,
  waitForBuildStatusAvailable,
} from './backend-steps.ts'
import { findToolUpload, startToolUpload } from './tool-upload.ts'
import type { ToolUpload } from './tool-upload.ts'
import { UploadStageNames } from './upload-records.ts'
import type {
  BegunUpload,
  EmptyBuild,
  Remains,
  UploadFailure,
  UploadInput,
  UploadState,
  UploadTarget,
} from './upload-records.ts'

const { _2_binaryUpload, _3_channelProcessing, _4_binaryUploadReadinessAwait } = UploadStageNames

/** For how long the backend may take to find all files of a complete upload. */
const READY_PATIENCE_MS = 60_000

export interface UploadTools extends Caller {
  clock: Clock
  /** Cancels the upload. */
  signal: AbortSignal
  change(state: Partial<UploadState>): void
  /** Notes how far the upload is, for a page that is loaded anew. */
  keep(upload: BegunUpload): unknown
}

/** The build knows which installer takes it, whatever the member has chosen now. */
async function takeEmptyBuild(
  input: UploadInput,
  build: EmptyBuild,
  { apiAsyncParam, clock }: UploadTools,
): Promise<Result<UploadFailure, UploadTarget>> {
  const { namespace, gameId, uploadBackendType } = input
  const isSmart = isSmartBuild(build)
  const place = { apiAsyncParam, namespace, gameId, buildId: build.id }
  // The page may have read hours ago that the build is empty.
  const isFull = await waitForBuildStatusAvailable(
    { ...place, type: isSmart ? 'smartbuild' : 'buildinfo' },
    { clock },
  )
  if (isFull) return left({ kind: 'BUILD_IS_FULL' })
  // Cancelling the upload would take the files that may be there.
  if (isFull === null) return left({ kind: 'UPLOAD_NOT_STARTED', remains: 'nothing' })
  if (uploadBackendType === 'smartbuild' && !isSmart) {
    const marked = await markAsSmart({ apiAsyncParam, namespace, gameId }, build)
    if (isLeft(marked)) return left({ kind: 'CREATE_BUILD_FAILED', errorMessage: '' })
  }
  const type = isSmart ? 'smartbuild' : uploadBackendType
  return right({
    namespace,
    gameId,
    type,
    buildId: build.id,
    versionId: build.game_version_id,
    made: 'nothing',
  })
}

async function prepareBuild(
  input: UploadInput,
  tools: UploadTools,
): Promise<Result<UploadFailure, UploadTarget>> {
  const { existingBuild, versionId, uploadBackendType: type, namespace, gameId, platform } = input
  if (existingBuild) return takeEmptyBuild(input, existingBuild, tools)
  const newBuildId = crypto.randomUUID()
  const build = {
    apiAsyncParam: tools.apiAsyncParam,
    namespace,
    gameId,
    newBuildId,
    newBuildName: input.buildNameString,
    platform,
    isSmart: type === 'smartbuild',
  }
  const versionString = input.versionString.trim() || formatDatetime(Date.now())
  const place = { namespace, gameId, type, buildId: newBuildId } as const
  // A page that is loaded anew just now would leave a version that nobody wants.
  const onVersion = (newVersionId: string) =>
    tools.keep(notBegun(input, { ...place, versionId: newVersionId, made: 'version and build' }))
  const created = versionId
    ? await createNewBuildWithExistingVersion({ ...build, versionId })
    : await createNewBuildWithNewVersionString({ ...build, versionString, onVersion })
  return mapRight(created, (made) => ({
    ...place,
    buildId: made.id,
    versionId: made.game_version_id,
    made: versionId ? 'build' : 'version and build',
  }))
}

const followingOf = ({ clock, signal, change }: UploadTools) => ({
  clock,
  signal,
  onProgress: (progress: UploadState['progress']) => change({ progress }),
})

const beginTransfer = (input: UploadInput, target: UploadTarget, tools: UploadTools) =>
  startToolUpload(
    {
      type: target.type,
      param: {
        namespace: target.namespace,
        gameId: target.gameId,
        gameVersionId: target.versionId,
        gameBuildId: target.buildId,
        gameArchivePath: input.gameArchivePath,
        entryPointPath: input.entryPointPath,
        ...(input.encryptionKey && { encryptionKey: input.encryptionKey }),
      },
    },
    followingOf(tools),
  )

function wantTrack({ channelDirective: directive, platform }: UploadInput): BegunUpload['track'] {
  return directive.type === 'existing'
    ? { is: 'chosen', trackId: directive.data.id }
    : { is: 'wanted', name: directive.name, channelId: directive.channelId, platformId: platform.id }
}

const notBegun = (input: UploadInput, target: UploadTarget): BegunUpload => ({
  uploadId: null,
  target,
  track: wantTrack(input),
})

/** Makes the build the head of its track, if the backend lets it. */
async function headTrack(
  { target, track }: BegunUpload,
  { apiAsyncParam }: Caller,
): Promise<BegunUpload['track']> {
  const { namespace, gameId, buildId } = target
  const build = { apiAsyncParam, namespace, gameId, buildId }
  switch (track.is) {
    case 'made':
    case 'changed':
    case 'refused':
      return track
    case 'chosen': {
      const { trackId } = track
      const changed = await setHeadForExistingTrack({ ...build, trackId })
      return isLeft(changed)
        ? { is: 'refused', trackId }
        : { is: 'changed', trackId, headBefore: changed.right.headBefore }
    }
    case 'wanted': {
      const { channelId, platformId, name } = track
      const made = await setHeadForNewTrack({ ...build, channelId, platformId, buildChannelName: name })
      return isLeft(made) ? { is: 'refused', trackId: null } : { is: 'made', trackId: made.right.trackId }
    }
  }
}

/**
 * The newest goes first: the backend removes no build that a track delivers. So a track that had none before keeps this
 * one, which is true here.
 */
async function takeBack({ target, track }: BegunUpload, { apiAsyncParam }: Caller): Promise<Remains> {
  const { namespace, gameId, buildId } = target
  const game = { apiAsyncParam, namespace, gameId }
  const headBefore = track.is === 'changed' && track.headBefore
  if (track.is === 'made') {
    const removed = await removeNewlyCreatedTrack({ ...game, trackId: track.trackId })
    if (isUnanswered(removed)) return 'everything'
  }
  if (headBefore) {
    const given = await giveHeadBack({ ...game, buildId, trackId: track.trackId, headBefore })
    if (isUnanswered(given)) return 'everything'
  }
  const removed = await removeNewVersionNewBuild({ apiAsyncParam }, target)
  if (isUnanswered(removed)) return 'everything'
  if (!isLeft(removed) || track.is !== 'changed' || headBefore) return 'nothing'
  // Otherwise everybody would wait for the rest of its files, and nobody could bring them.
  await removeNewVersionNewBuild({ apiAsyncParam }, { ...target, made: 'nothing' })
  return 'head'
}

/** For later, when the build may have got all files in spite of everything, perhaps from somebody else. */
export async function takeBackUnlessThere(
  upload: BegunUpload,
  { apiAsyncParam, clock }: Pick<UploadTools, 'apiAsyncParam' | 'clock'>,
): Promise<Remains> {
  const isThere = await waitForBuildStatusAvailable({ apiAsyncParam, ...upload.target }, { clock })
  if (isThere === null) return 'everything'
  return isThere ? 'nothing' : takeBack(upload, { apiAsyncParam })
}

type Outcome = 'arrived' | 'CANCELLED' | 'UPLOAD_ERROR' | 'BUILD_NOT_READY'

async function awaitArrival({ target }: BegunUpload, tool: ToolUpload, tools: UploadTools): Promise<Outcome> {
  const { apiAsyncParam, clock, signal } = tools
  const end = await tool.ended
  if (signal.aborted || (end && (isLeft(end) ? end.left : end.right).canceled)) return 'CANCELLED'
  if (end && isLeft(end)) return 'UPLOAD_ERROR'
  // An upload may have ended while the page was loaded anew. Then only the backend can tell how.
  const isComplete = !end || end.right.code === 0
  const patience = { clock, signal, patienceMs: isComplete ? READY_PATIENCE_MS : 0 }
  if (await waitForBuildStatusAvailable({ apiAsyncParam, ...target }, patience)) return 'arrived'
  if (signal.aborted) return 'CANCELLED'
  return end && isComplete ? 'BUILD_NOT_READY' : 'UPLOAD_ERROR'
}

async function finishUpload(
  begun: BegunUpload,
  tool: ToolUpload,
  tools: UploadTools,
): Promise<UploadFailure | null> {
  tools.change({ stage: _3_channelProcessing })
  // Nobody shall get a build that is given up already.
  const track = tools.signal.aborted ? begun.track : await headTrack(begun, tools)
  const upload = { ...begun, track }
  tools.keep(upload)
  const isRefused = track.is === 'refused'
  tools.change({
    stage: _4_binaryUploadReadinessAwait,
    trackId: track.is === 'wanted' ? null : track.trackId,
    // The files may take hours, and their build can be given to a track by hand.
    failure: isRefused ? { kind: 'HEAD_NOT_SET', isBuildThere: false } : null,
  })

  const outcome = await awaitArrival(upload, tool, tools)
  if (outcome === 'arrived') return isRefused ? { kind: 'HEAD_NOT_SET', isBuildThere: true } : null
  const remains = await takeBack(upload, tools)
  return outcome === 'UPLOAD_ERROR'
    ? { kind: outcome, log: tool.readLog(), remains }
    : { kind: outcome, remains }
}

/** Null when the build has arrived. */
export async function runUpload(input: UploadInput, tools: UploadTools): Promise<UploadFailure | null> {
  const target = await prepareBuild(input, tools)
  if (isLeft(target)) return target.left
  const prepared = notBegun(input, target.right)
  tools.keep(prepared)
  tools.change({ stage: _2_binaryUpload })
  const tool = await beginTransfer(input, target.right, tools)
  if (isLeft(tool)) {
    return {
      kind: 'UPLOAD_NOT_STARTED',
      remains: target.right.made === 'nothing' ? 'nothing' : 'empty build',
    }
  }
  const begun = { ...prepared, uploadId: tool.right.id }
  tools.keep(begun)
  return finishUpload(begun, tool.right, tools)
}

/** Goes on with an upload that another page has begun. */
export async function resumeUpload(begun: BegunUpload, tools: UploadTools): Promise<UploadFailure | null> {
  const { uploadId } = begun
  if (!uploadId) return { kind: 'UPLOAD_NOT_STARTED', remains: await takeBackUnlessThere(begun, tools) }
  return finishUpload(begun, findToolUpload(uploadId, followingOf(tools)), tools)
}
