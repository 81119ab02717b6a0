/** Uploads files that are attached to builds, and removes the records of those whose upload was interrupted. */
import { fetchGameBuildMetadataList } from '../../../../shared/api/metadata/operations.ts'
import type { BuildMetadata } from '../../../../shared/api/metadata/records.ts'
import { sleep } from '../../../../shared/core/clock.ts'
import { list, optional, record, text } from '../../../../shared/core/codec.ts'
import type { TypeOf } from '../../../../shared/core/codec.ts'
import { inTurn } from '../../../../shared/core/in-turn.ts'
import { isLeft, left, right } from '../../../../shared/core/result.ts'
import type { Result } from '../../../../shared/core/result.ts'
import { is5xx } from '../../../../shared/request/status-codes.ts'
import { once } from '../../../foundation/backend/backend.ts'
import type { Caller } from '../../../foundation/backend/backend.ts'
import { reportTo } from '../../../foundation/logging/page-logger.ts'
import { keptByMember } from '../../../foundation/state/state.ts'
import { deleteBuildMetadataByIdWithRetry, postBuildMetadataWithRetry } from './builds.ts'
import { isUnanswered } from './studio-reach.ts'

export interface BuildOfVersion {
  namespace: string
  gameId: string
  versionId: string
  buildId: string
}

export const attachmentsOf = (build: BuildOfVersion) => ({ ...build, type: 'buildAttachment' as const })

/**
 * Uploads the file to a signed address, which needs no token. `slice` removes the file's type, because the browser
 * would send it as a header that the signature doesn't cover.
 */
async function putFile(url: string, file: File, signal: AbortSignal): Promise<boolean> {
  try {
    return (await fetch(url, { method: 'PUT', body: file.slice(), signal })).ok
  } catch {
    return false
  }
}

const BegunAttachmentCodec = record({
  namespace: text,
  gameId: text,
  versionId: text,
  buildId: text,
  filename: text,
  /** The id of the attachment's record, once the backend has created it. */
  id: optional(text),
})
type BegunAttachment = TypeOf<typeof BegunAttachmentCodec>

/**
 * Uploads that have begun, stored for the case that the page closes. A record without its file would hide the previous
 * attachment, so the next page removes it.
 */
const keptAttachments = keptByMember('begun-attachments', list(BegunAttachmentCodec))
const noteInTurn = inTurn()

const changeNotes = (userId: string, change: (notes: BegunAttachment[]) => BegunAttachment[]) =>
  noteInTurn(async () => keptAttachments.save(userId, change((await keptAttachments.load(userId)) ?? [])))

/** Returns null when this can't be determined right now. */
async function hasFile(url: string): Promise<boolean | null> {
  try {
    const { status } = await fetch(url, { headers: { Range: 'bytes=0-0' }, cache: 'no-store' })
    return is5xx(status) ? null : status !== 404 && status !== 403
  } catch {
    return null
  }
}

/** By then, the file of an attachment has arrived, or never will. */
const LONGEST_UPLOAD_MS = 5 * 60_000

/** When this page first saw each record. Its time of creation wouldn't help, since this computer's clock may be wrong. */
const firstSeenMs = new Map<string, number>()

function mayStillArrive({ id }: BuildMetadata): boolean {
  const now = performance.now()
  const seenMs = firstSeenMs.get(id) ?? now
  firstSeenMs.set(id, seenMs)
  return now - seenMs < LONGEST_UPLOAD_MS
}

/** Removes the attachment's record if its file is missing. Returns false when this has to be retried later. */
async function removeUnlessThere({
  filename,
  id,
  apiAsyncParam,
  ...build
}: BegunAttachment & Caller): Promise<boolean> {
  const records = await once(fetchGameBuildMetadataList)({ ...attachmentsOf(build), apiAsyncParam })
  if (isLeft(records)) return !isUnanswered(records)
  // Compare ids, because a colleague may have attached a file with the same name since.
  const own = id ? records.right.find((row) => row.id === id) : records.right.at(-1)
  if (own?.filename !== filename) return true
  // Without the id, the record may be a colleague's, whose file is just being uploaded.
  if (!id && mayStillArrive(own)) return false
  const isThere = await hasFile(own.url)
  if (isThere !== false) return isThere === true
  const { namespace, gameId, versionId, buildId } = build
  const place = [apiAsyncParam, namespace, gameId, versionId, buildId] as const
  return !isUnanswered(await deleteBuildMetadataByIdWithRetry(...place, own.id))
}

const REPEAT_MS = 15_000

const isNoteOf = (begun: BegunAttachment, { buildId, filename }: BegunAttachment): boolean =>
  buildId === begun.buildId && filename === begun.filename

const dropNote = (userId: string, begun: BegunAttachment) =>
  changeNotes(userId, (notes) => notes.filter((note) => !isNoteOf(begun, note)))

/** The ids of builds to which a file is being uploaded right now. */
const attaching = new Set<string>()

/** Removes an attachment whose upload has failed, and retries until the studio can be reached. */
async function takeBack(userId: string, begun: BegunAttachment, caller: Caller): Promise<void> {
  const isDone = !attaching.has(begun.buildId) && (await removeUnlessThere({ ...begun, ...caller }))
  if (isDone) await dropNote(userId, begun)
  else takeBackLater(REPEAT_MS, userId, begun, caller)
}

function takeBackLater(waitMs: number, userId: string, begun: BegunAttachment, caller: Caller): void {
  sleep(waitMs)
    .then(async () => {
      const session = await caller.apiAsyncParam.getSessionFn()
      if (session?.user_id === userId) await takeBack(userId, begun, caller)
    })
    .catch(reportTo('[attachment] / takeBack'))
}

/** Cleans up the uploads that the member's last page hasn't finished. */
export async function takeBackAttachments(userId: string, caller: Caller): Promise<void> {
  const begun = (await keptAttachments.load(userId)) ?? []
  await Promise.all(begun.map((attachment) => takeBack(userId, attachment, caller)))
}

type Attached = Result<'failed', BuildMetadata>

export async function attachFile(
  { apiAsyncParam, ...build }: BuildOfVersion & Caller,
  { userId, file, signal }: { userId: string; file: File; signal: AbortSignal },
): Promise<Attached> {
  const { namespace, gameId, versionId, buildId } = build
  let begun: BegunAttachment = { ...build, filename: file.name }
  await changeNotes(userId, (notes) => [...notes, begun])
  attaching.add(buildId)
  const body = { build_id: buildId, type: 'buildAttachment', filename: file.name }
  const place = [apiAsyncParam, namespace, gameId, versionId, buildId] as const
  // Don't pass the signal here. If this request were cancelled, its record's id would be unknown, and the record could
  // be a colleague's.
  const announced = await postBuildMetadataWithRetry(...place, body)
  if (isLeft(announced)) {
    attaching.delete(buildId)
    // The record may exist after all, but without its id it looks like one whose file a colleague is just uploading.
    if (isUnanswered(announced)) takeBackLater(LONGEST_UPLOAD_MS, userId, begun, { apiAsyncParam })
    else await dropNote(userId, begun)
    return left('failed')
  }
  const { id, url } = announced.right
  begun = { ...begun, id }
  await changeNotes(userId, (notes) => notes.map((note) => (isNoteOf(begun, note) ? { id, ...note } : note)))
  const isThere = await putFile(url, file, signal)
  attaching.delete(buildId)
  if (!isThere) {
    await takeBack(userId, begun, { apiAsyncParam })
    return left('failed')
  }
  await dropNote(userId, begun)
  return right({ ...announced.right, build_id: buildId, game_version_id: null })
}
