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
  { apiAsyncParam }: Caller,
): Promise<Result<UploadFailure, UploadTarget>> {
  const { namespace, gameId, uploadBackendType } = input
  const isSmart = isSmartBuild(build)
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
  caller: Caller,
): Promise<Result<UploadFailure, UploadTarget>> {
  const { existingBuild, versionId, uploadBackendType: type, namespace, gameId, platform } = input
  if (existingBuild) return takeEmptyBuild(input, existingBuild, caller)
  const build = {
    apiAsyncParam: caller.apiAsyncParam,
    namespace,
    gameId,
    newBuildId: crypto.randomUUID(),
    newBuildName: input.buildNameString,
    platform,
    isSmart: type === 'smartbuild',
  }
  const versionString = input.versionString.trim() || formatDatetime(Date.now())
  const created = versionId
    ? await createNewBuildWithExistingVersion({ ...build, versionId })
    : await createNewBuildWithNewVersionString({ ...build, versionString })
  return mapRight(created, (made) => ({
    namespace,
    gameId,
    type,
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

/** Makes the build the head of its track. */
async function headTrack(
  { target, track }: BegunUpload,
  { apiAsyncParam }: Caller,
): Promise<Result<UploadFailure, BegunUpload['track']>> {
  const { namespace, gameId, buildId } = target
  const build = { apiAsyncParam, namespace, gameId, buildId }
  switch (track.is) {
    case 'made':
    case 'changed':
      return right(track)
    case 'chosen': {
      const { trackId } = track
      const changed = await setHeadForExistingTrack({ ...build, trackId })
      return isLeft(changed)
        ? left({ kind: 'HEAD_NOT_SET' })
        : right({ is: 'changed', trackId, headBefore: changed.right.headBefore })
    }
    case 'wanted': {
      const { channelId, platformId, name } = track
      const made = await setHeadForNewTrack({ ...build, channelId, platformId, buildChannelName: name })
      return isLeft(made)
        ? left({ kind: 'HEAD_NOT_SET' })
        : right({ is: 'made', trackId: made.right.trackId })
    }
  }
}

/**
 * The newest goes first: the backend removes no build that a track delivers. So a track that had none before keeps this
 * one, which is true here.
 */
async function takeBack({ target, track }: BegunUpload, { apiAsyncParam }: Caller): Promise<boolean> {
  const { namespace, gameId, buildId } = target
  const game = { apiAsyncParam, namespace, gameId }
  const headBefore = track.is === 'changed' && track.headBefore
  if (track.is === 'made') await removeNewlyCreatedTrack({ ...game, trackId: track.trackId })
  if (headBefore) await giveHeadBack({ ...game, buildId, trackId: track.trackId, headBefore })
  const removed = await removeNewVersionNewBuild({ apiAsyncParam }, target)
  const leavesHead = isLeft(removed) && track.is === 'changed' && !headBefore
  // Otherwise everybody would wait for the rest of its files, and nobody could bring them.
  if (leavesHead) await removeNewVersionNewBuild({ apiAsyncParam }, { ...target, made: 'nothing' })
  return leavesHead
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
  const track = tools.signal.aborted ? right(begun.track) : await headTrack(begun, tools)
  if (isLeft(track)) return track.left
  const upload = { ...begun, track: track.right }
  tools.keep(upload)
  const trackId = upload.track.is === 'wanted' ? null : upload.track.trackId
  tools.change({ stage: _4_binaryUploadReadinessAwait, trackId })

  const outcome = await awaitArrival(upload, tool, tools)
  if (outcome === 'arrived') return null
  const leavesHead = await takeBack(upload, tools)
  return outcome === 'UPLOAD_ERROR'
    ? { kind: outcome, log: tool.readLog(), leavesHead }
    : { kind: outcome, leavesHead }
}

/** Null when the build has arrived. */
export async function runUpload(input: UploadInput, tools: UploadTools): Promise<UploadFailure | null> {
  const target = await prepareBuild(input, tools)
  if (isLeft(target)) return target.left
  tools.change({ stage: _2_binaryUpload })
  const tool = await beginTransfer(input, target.right, tools)
  if (isLeft(tool)) return { kind: 'UPLOAD_NOT_STARTED' }
  const begun = { uploadId: tool.right.id, target: target.right, track: wantTrack(input) }
  tools.keep(begun)
  return finishUpload(begun, tool.right, tools)
}

/** Goes on with an upload that another page has begun. */
export const resumeUpload = (begun: BegunUpload, tools: UploadTools): Promise<UploadFailure | null> =>
  finishUpload(begun, findToolUpload(begun.uploadId, followingOf(tools)), tools)
