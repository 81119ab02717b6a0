/** Follows one upload of the maker's tool from the page. */
import { repeat, sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type {
  CommonUploadError,
  CommonUploadResult,
  UploadProgress,
  UploadRequest,
} from '../../../shared/installers/upload-records.ts'
import { commonUploadManagerProxy } from '../../foundation/proxies/proxies.ts'

const PROGRESS_PAUSE_MS = 250
const ANSWER_PATIENCE_MS = 2000

/** A line of JSON that the tool prints for the hub, perhaps after a timestamp. */
const RECORD = /^(\[[^\]]*\] )?\{.*\}$/

/** Collects the tool's output. It may start before the upload's id is known. */
function makeOutput() {
  // Hours of output are many pieces. They are joined only when the log is read.
  const pieces: { id: string; data: string }[] = []
  let own: string | null = null
  const listen = (piece: { id: string; data: string }) => {
    if (own === null || piece.id === own) pieces.push(piece)
  }
  const stops = [commonUploadManagerProxy.out(listen), commonUploadManagerProxy.err(listen)]
  return {
    follow: (uploadId: string) => void (own = uploadId),
    stop: () => stops.forEach((stop) => stop()),
    read() {
      const text = pieces.flatMap(({ id, data }) => (id === own ? [data] : [])).join('')
      const lines = text.split(/\r?\n/).filter((line) => !RECORD.test(line.trim()))
      return lines.join('\n').trim()
    },
  }
}

export interface ToolUpload {
  id: string
  /** Null if the main process no longer knows the upload. */
  ended: Promise<Result<CommonUploadResult, CommonUploadResult> | null>
  /** The output since the page follows the upload, without the lines for the hub. */
  readLog(): string
  /** Tells whether an upload from before a reload still runs. */
  isRunning(): Promise<boolean>
}

interface Following {
  clock: Clock
  signal: AbortSignal
  onProgress(progress: UploadProgress): void
}

function follow(id: string, output: ReturnType<typeof makeOutput>, following: Following): ToolUpload {
  const { clock, signal, onProgress } = following
  output.follow(id)
  async function readProgress() {
    const progress = await commonUploadManagerProxy.getProgress(id)
    if (progress) onProgress(progress)
  }
  const cancel = () => void commonUploadManagerProxy.cancelUpload(id)
  const stops: Unsubscribe[] = [
    repeat(clock, PROGRESS_PAUSE_MS, readProgress),
    output.stop,
    () => signal.removeEventListener('abort', cancel),
  ]
  void readProgress()
  signal.addEventListener('abort', cancel)
  // An aborted signal fires no event any more.
  if (signal.aborted) cancel()
  const ended = commonUploadManagerProxy.awaitOn(id).finally(() => stops.forEach((stop) => stop()))
  return {
    id,
    ended,
    readLog: output.read,
    // For an unknown upload `ended` resolves at once, so no answer means that it runs.
    isRunning: () =>
      Promise.race([ended.then(() => false), sleep(ANSWER_PATIENCE_MS, clock).then(() => true)]),
  }
}

export async function startToolUpload(
  request: UploadRequest,
  following: Following,
): Promise<Result<CommonUploadError, ToolUpload>> {
  const output = makeOutput()
  let upload: ToolUpload | null = null
  try {
    const started = await commonUploadManagerProxy.upload(request)
    if (isLeft(started)) return started
    upload = follow(started.right, output, following)
    return right(upload)
  } finally {
    if (!upload) output.stop()
  }
}

/** Follows an upload that was started before the page reloaded. */
export const findToolUpload = (id: string, following: Following): ToolUpload =>
  follow(id, makeOutput(), following)
