/** Runs all uploads of the signed-in member. */
import { sleep, systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { list } from '../../../shared/core/codec.ts'
import { onlyAs } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { commonUploadManagerProxy } from '../../foundation/proxies/proxies.ts'
import { keptByMember } from '../../foundation/state/state.ts'
import { resumeUpload, runUpload } from './run-upload.ts'
import { takeBackUnlessThere } from './steps/take-back.ts'
import { BegunUploadCodec, UploadStageNames } from './upload-records.ts'
import type { BegunUpload, Remains, UploadFailure, UploadInput, UploadTools } from './upload-records.ts'
import { startUploadTask } from './upload-task.ts'
import type { UploadTask } from './upload-task.ts'

const keptUploads = keptByMember('running-uploads', list(BegunUploadCodec))

/**
 * Records on disk. With them the page finds its uploads after a reload, and the next start of the hub takes back those
 * that were cut off.
 */
function makeNotes(userId: string) {
  const loaded = keptUploads.load(userId).then((begun) => new Set(begun))

  async function change(edit: (notes: Set<BegunUpload>) => unknown): Promise<void> {
    const notes = await loaded
    edit(notes)
    await keptUploads.save(userId, [...notes])
  }
  return {
    read: async () => [...(await loaded)],
    /** Also false once another upload fills the same build. */
    has: async (upload: BegunUpload) => (await loaded).has(upload),
    /** Replaces the upload's last record, and the record of an earlier upload to the same build. */
    keep: (upload: BegunUpload, last: BegunUpload | undefined) =>
      change((notes) => {
        for (const note of notes) {
          if (note === last || note.target.buildId === upload.target.buildId) notes.delete(note)
        }
        notes.add(upload)
      }),
    drop: (upload: BegunUpload) => change((notes) => notes.delete(upload)),
  }
}

const report = reportTo('[uploads] / run')

/** Pause before another attempt when the studio could not be reached. */
const REPEAT_MS = 15_000

interface DeskOptions extends Caller {
  userId: string
  clock?: Clock
  /** Shows the upload on its track's card. Without a track, the build's id takes the place of `trackId`. */
  show(trackId: string, task: UploadTask): void
  hide(trackId: string): void
  /**
   * Called when a track starts or stops delivering the build, or when all files have arrived. Null when any build may
   * have changed.
   */
  onTrackChange(buildId: string | null): void
  /** Called for a failure that the member has not seen in a dialog. */
  onFailure(failure: UploadFailure): void
}

export type UploadDesk = ReturnType<typeof makeUploadDesk>

export function makeUploadDesk(options: DeskOptions) {
  const { userId, clock = systemClock, show, hide, onTrackChange, onFailure } = options
  /** Each upload, with a function that returns the id of its build once that is known. */
  const running = new Map<UploadTask, () => string | undefined>()
  /** Builds whose last upload is being taken back. */
  const takenBack = new Set<string>()
  const notes = makeNotes(userId)
  let resumed: Promise<void> | null = null

  const { apiAsyncParam } = onlyAs(userId, options)

  interface Followed {
    trackId: string | null
    /** The existing build that gets the files, if there is one. */
    buildId?: string | undefined
    /** The record of an upload from before the reload. */
    upload?: BegunUpload
    run(tools: UploadTools): Promise<UploadFailure | null>
  }

  function follow({ trackId, buildId, upload, run }: Followed): UploadTask {
    let kept = upload
    function keep(begun: BegunUpload) {
      const last = kept
      kept = begun
      return notes.keep(begun, last)
    }
    const tellOfTrack = () => onTrackChange(kept?.target.buildId ?? null)
    /** The main process has failed. Without a result, a card or dialog would wait for ever. */
    function giveUp(error: unknown): UploadFailure {
      report(error)
      return { kind: 'UPLOAD_ERROR', log: '', remains: kept ? 'everything' : 'nothing' }
    }
    const task = startUploadTask(trackId, async (tools) => {
      const failure = await run({ ...tools, apiAsyncParam, clock, keep }).catch(giveUp)
      return settle(failure, kept)
    })
    let place = trackId ?? undefined
    if (place) show(place, task)
    const stop = task.subscribe(() => {
      if (task.read().stage !== UploadStageNames._4_binaryUploadReadinessAwait) return
      stop()
      place = task.read().trackId ?? kept?.target.buildId
      if (place) show(place, task)
      tellOfTrack()
    })
    running.set(task, () => kept?.target.buildId ?? buildId)
    void task.ended.then(async (failure) => {
      running.delete(task)
      if (place) hide(place)
      tellOfTrack()
      if (failure && !(await task.wasRead())) onFailure(failure)
    })
    return task
  }

  /** Updates the records and returns the failure that the member is shown. */
  async function settle(failure: UploadFailure | null, begun?: BegunUpload): Promise<UploadFailure | null> {
    // After a log-out nothing can be taken back. That happens at the next login, and no error is shown now.
    if (!(await apiAsyncParam.getSessionFn())) return failure && { kind: 'CANCELLED', remains: 'nothing' }
    if (!begun) return failure
    if (failure && 'remains' in failure && failure.remains === 'everything')
      takeBackLater(begun).catch(report)
    else await notes.drop(begun)
    if (begun.uploadId) await commonUploadManagerProxy.leaveUpload(begun.uploadId)
    return failure
  }

  /**
   * Retries until the studio can be reached. Until then a track may deliver half a build. Not awaited; if the hub
   * quits, its next start continues.
   */
  async function takeBackLater(upload: BegunUpload): Promise<void> {
    const { buildId } = upload.target
    let remains: Remains = 'everything'
    while (remains === 'everything') {
      await sleep(REPEAT_MS, clock)
      if (!(await apiAsyncParam.getSessionFn()) || !(await notes.has(upload))) return
      // Another upload may be filling the build by now, and would lose its files.
      if (isFilled(buildId)) continue
      takenBack.add(buildId)
      remains = await takeBackUnlessThere(upload, { apiAsyncParam, clock }).finally(() =>
        takenBack.delete(buildId),
      )
    }
    await notes.drop(upload)
    onTrackChange(buildId)
  }

  const isBusy = (trackId: string) => [...running.keys()].some((task) => task.read().trackId === trackId)
  const isFilled = (buildId: string) =>
    takenBack.has(buildId) || [...running.values()].some((findBuild) => findBuild() === buildId)

  return {
    isBusy,
    isAnyRunning: () => running.size > 0,
    /**
     * Null while another upload goes to the same track or build: cancelling one would delete the files of the other.
     */
    start(input: UploadInput): UploadTask | null {
      const { channelDirective, existingBuild } = input
      const trackId = channelDirective.type === 'existing' ? channelDirective.data.id : null
      if ((trackId && isBusy(trackId)) || (existingBuild && isFilled(existingBuild.id))) return null
      return follow({ trackId, buildId: existingBuild?.id, run: (tools) => runUpload(input, tools) })
    },
    /** Continues the uploads from before the reload. Further calls do nothing. */
    resume(): Promise<void> {
      resumed ??= notes.read().then((begun) => {
        for (const upload of begun) {
          const trackId = upload.track.is === 'wanted' ? null : upload.track.trackId
          follow({ trackId, upload, run: (tools) => resumeUpload(upload, tools) })
        }
      })
      return resumed
    },
  }
}
