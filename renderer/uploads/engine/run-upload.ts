/**
 * Uploads a folder of this machine and makes the build the head of a track. Sending the files takes longest, so the
 * track gets the build as soon as the transfer has begun. If the upload fails, everything is taken back.
 */
import { sleep } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { prepareBuild } from './steps/build.ts'
import { waitForBuildStatusAvailable } from './steps/files.ts'
import { takeBack, takeBackUnlessThere } from './steps/take-back.ts'
import { giveToTrack, isDeliveredAfterAll } from './steps/track.ts'
import { findToolUpload, startToolUpload } from './tool-upload.ts'
import type { ToolUpload } from './tool-upload.ts'
import { UploadStageNames } from './upload-records.ts'
import type { BegunUpload, UploadFailure, UploadInput, UploadState, UploadTools } from './upload-records.ts'

const { _2_binaryUpload, _3_channelProcessing, _4_binaryUploadReadinessAwait } = UploadStageNames

/** How long the studio may report no files after all of them were sent. */
const READY_PATIENCE_MS = 60_000

/** The last request of the page before the reload may reach the studio this late. */
const LATE_ANSWER_MS = 10_000

const followingOf = ({ clock, signal, change }: UploadTools) => ({
  clock,
  signal,
  onProgress: (progress: UploadState['progress']) => change({ progress }),
})

const beginTransfer = (input: UploadInput, { target }: BegunUpload, tools: UploadTools) =>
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

const isWithoutTrack = ({ track }: BegunUpload): boolean => track.is === 'refused' || track.is === 'wanted'

/** From here on the track's card shows the upload. */
async function deliver(upload: BegunUpload, tools: UploadTools): Promise<BegunUpload> {
  tools.change({ stage: _3_channelProcessing })
  const track = await giveToTrack(upload, tools)
  const delivered = { ...upload, track }
  await tools.keep(delivered)
  tools.change({
    stage: _4_binaryUploadReadinessAwait,
    trackId: track.is === 'wanted' ? null : track.trackId,
    // Shown at once: the files may take hours, and the member can give the build to a track by hand.
    failure: isWithoutTrack(delivered) ? { kind: 'HEAD_NOT_SET', isBuildThere: false } : null,
  })
  return delivered
}

type Outcome = 'arrived' | 'CANCELLED' | 'UPLOAD_ERROR' | 'BUILD_NOT_READY'

async function awaitArrival(upload: BegunUpload, tool: ToolUpload, tools: UploadTools): Promise<Outcome> {
  const { apiAsyncParam, clock, signal, change, keep } = tools
  const end = upload.areSent ? null : await tool.ended
  if (signal.aborted || (end && (isLeft(end) ? end.left : end.right).canceled)) return 'CANCELLED'
  if (end && isLeft(end)) return 'UPLOAD_ERROR'
  const areSent = upload.areSent || end?.right.code === 0
  if (areSent) {
    await keep({ ...upload, areSent })
    change({ areSent })
  }
  // An upload may have ended while the page was reloading. Then only the studio knows how.
  const patienceMs = areSent || !end ? READY_PATIENCE_MS : 0
  const patience = { clock, signal, patienceMs, areSent }
  const arrival = await waitForBuildStatusAvailable({ apiAsyncParam, ...upload.target }, patience)
  if (arrival === 'there') return 'arrived'
  if (signal.aborted) return 'CANCELLED'
  return areSent ? 'BUILD_NOT_READY' : 'UPLOAD_ERROR'
}

interface Transfer {
  tool: ToolUpload
  /** The files are sent or being sent. Otherwise the build must not become a track's head. */
  isRunning: boolean
}

async function finishUpload(
  begun: BegunUpload,
  { tool, isRunning }: Transfer,
  tools: UploadTools,
): Promise<UploadFailure | null> {
  const isDelivered = isRunning && !tools.signal.aborted
  let upload = isDelivered ? await deliver(begun, tools) : begun
  const outcome = await awaitArrival(upload, tool, tools)
  if (outcome === 'arrived') {
    // The studio was out of reach when the new track should have been created, so we try again.
    if (!isDelivered || upload.track.is === 'wanted') upload = await deliver(upload, tools)
    const isMissing = isWithoutTrack(upload) && !(await isDeliveredAfterAll(upload, tools))
    return isMissing ? { kind: 'HEAD_NOT_SET', isBuildThere: true } : null
  }
  const remains = await takeBack(upload, tools)
  return outcome === 'UPLOAD_ERROR'
    ? { kind: outcome, log: tool.readLog(), remains }
    : { kind: outcome, remains }
}

/** Null when the build has arrived. */
export async function runUpload(input: UploadInput, tools: UploadTools): Promise<UploadFailure | null> {
  const prepared = await prepareBuild(input, tools)
  if (isLeft(prepared)) return prepared.left
  const upload = prepared.right
  await tools.keep(upload)
  if (tools.signal.aborted) return { kind: 'CANCELLED', remains: await takeBack(upload, tools) }
  tools.change({ stage: _2_binaryUpload })
  const tool = await beginTransfer(input, upload, tools)
  if (isLeft(tool)) {
    // If the version stayed, the next attempt could not use its name.
    const remains = upload.target.made === 'nothing' ? 'nothing' : await takeBack(upload, tools)
    return { kind: 'UPLOAD_NOT_STARTED', remains }
  }
  const begun = { ...upload, uploadId: tool.right.id }
  await tools.keep(begun)
  return finishUpload(begun, { tool: tool.right, isRunning: true }, tools)
}

/** Continues an upload that was started before the page reloaded. */
export async function resumeUpload(begun: BegunUpload, tools: UploadTools): Promise<UploadFailure | null> {
  const { uploadId, track } = begun
  if (!uploadId || (track.is === 'wanted' && track.before)) await sleep(LATE_ANSWER_MS, tools.clock)
  if (!uploadId) return { kind: 'UPLOAD_NOT_STARTED', remains: await takeBackUnlessThere(begun, tools) }
  const tool = findToolUpload(uploadId, followingOf(tools))
  return finishUpload(begun, { tool, isRunning: begun.areSent || (await tool.isRunning()) }, tools)
}
