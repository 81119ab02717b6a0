/** One upload of the maker's tool, as the page follows it. */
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

/** What the tool tells the hub, perhaps behind the time: a record in JSON. */
const RECORD = /^(\[[^\]]*\] )?\{.*\}$/

/** Collects what the tool says. It may speak before anybody knows the upload's id. */
function makeOutput() {
  // Hours of output are many pieces, and joined only if somebody wants to read them.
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
  /** Null when the hub knows nothing of it any more. */
  ended: Promise<Result<CommonUploadResult, CommonUploadResult> | null>
  /** What it has said to people since the page follows it. */
  readLog(): string
  /** For one that another page has begun. */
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
  // A signal that was raised meanwhile calls nobody any more.
  if (signal.aborted) cancel()
  const ended = commonUploadManagerProxy.awaitOn(id).finally(() => stops.forEach((stop) => stop()))
  return {
    id,
    ended,
    readLog: output.read,
    // The hub tells at once of the end of an upload that it does not know.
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

/** For an upload that has outlived the page which began it. */
export const findToolUpload = (id: string, following: Following): ToolUpload =>
  follow(id, makeOutput(), following)
