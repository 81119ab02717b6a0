/** The one file that members may attach to a build: the last record of its kind counts. */
import { useQueryClient } from '@tanstack/react-query'
import { atom } from 'jotai'

import { fetchGameBuildMetadataList } from '../../../shared/api/metadata/operations.ts'
import type { BuildMetadata } from '../../../shared/api/metadata/records.ts'
import { sleep } from '../../../shared/core/clock.ts'
import { list, optional, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { is5xx } from '../../../shared/request/status-codes.ts'
import { cachedQuery, once } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useMapAtom } from '../../foundation/hooks/hooks.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { keptByMember, useMember } from '../../foundation/state/state.ts'
import { t } from '../../texts/texts.ts'
import { deleteBuildMetadataByIdWithRetry, postBuildMetadataWithRetry } from './calls/builds.ts'
import { isUnanswered } from './calls/studio-reach.ts'

interface BuildOfVersion {
  namespace: string
  gameId: string
  versionId: string
  buildId: string
}

const useBuildMetadata = cachedQuery('buildMetadata', once(fetchGameBuildMetadataList))

const attachmentsOf = (build: BuildOfVersion) => ({ ...build, type: 'buildAttachment' as const })

export function useBuildAttachment(build: BuildOfVersion, { enabled = true } = {}) {
  const { data, isFetching, isPlaceholderData } = useBuildMetadata({ ...attachmentsOf(build), enabled })
  // What was shown before belongs to another build.
  return { attachment: (!isPlaceholderData && data?.at(-1)) || null, isFetching }
}

const MOST_BYTES = 20 * 1024 * 1024

/**
 * The storage takes the file without the member's token: the address is signed, and fits only a file without a type,
 * which would become a header.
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
  /** The id of its record, as soon as the studio has made one. */
  id: optional(text),
})
type BegunAttachment = TypeOf<typeof BegunAttachmentCodec>

/** For the next page, since a record whose file never comes takes the place of the attachment before. */
const keptAttachments = keptByMember('begun-attachments', list(BegunAttachmentCodec))
const noteInTurn = inTurn()

const changeNotes = (userId: string, change: (notes: BegunAttachment[]) => BegunAttachment[]) =>
  noteInTurn(async () => keptAttachments.save(userId, change((await keptAttachments.load(userId)) ?? [])))

/** Null while nobody can tell. */
async function hasFile(url: string): Promise<boolean | null> {
  try {
    const { status } = await fetch(url, { headers: { Range: 'bytes=0-0' }, cache: 'no-store' })
    return is5xx(status) ? null : status !== 404 && status !== 403
  } catch {
    return null
  }
}

/** False while only another attempt can tell. */
async function removeUnlessThere({
  filename,
  id,
  apiAsyncParam,
  ...build
}: BegunAttachment & Caller): Promise<boolean> {
  const records = await once(fetchGameBuildMetadataList)({ ...attachmentsOf(build), apiAsyncParam })
  if (isLeft(records)) return !isUnanswered(records)
  // A colleague may have attached a file of the same name since.
  const own = id ? records.right.find((row) => row.id === id) : records.right.at(-1)
  if (own?.filename !== filename) return true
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

/** Builds that are getting a file just now. */
const attaching = new Set<string>()

/** While the studio is out of reach, it goes on by itself. */
async function takeBack(userId: string, begun: BegunAttachment, caller: Caller): Promise<void> {
  const isDone = !attaching.has(begun.buildId) && (await removeUnlessThere({ ...begun, ...caller }))
  if (isDone) {
    await dropNote(userId, begun)
    return
  }
  sleep(REPEAT_MS)
    .then(async () => {
      const session = await caller.apiAsyncParam.getSessionFn()
      if (session?.user_id === userId) await takeBack(userId, begun, caller)
    })
    .catch(reportTo('[attachment] / takeBack'))
}

/** What the last page of the member could not end. */
export async function takeBackAttachments(userId: string, caller: Caller): Promise<void> {
  const begun = (await keptAttachments.load(userId)) ?? []
  await Promise.all(begun.map((attachment) => takeBack(userId, attachment, caller)))
}

type Attached = Result<'failed', BuildMetadata>

async function attach(
  { apiAsyncParam, ...build }: BuildOfVersion & Caller,
  { userId, file, signal }: { userId: string; file: File; signal: AbortSignal },
): Promise<Attached> {
  const { namespace, gameId, versionId, buildId } = build
  let begun: BegunAttachment = { ...build, filename: file.name }
  await changeNotes(userId, (notes) => [...notes, begun])
  attaching.add(buildId)
  const body = { build_id: buildId, type: 'buildAttachment', filename: file.name }
  const place = [apiAsyncParam, namespace, gameId, versionId, buildId] as const
  // This runs to its end when the member cancels: without the id, nobody could tell the record from a colleague's.
  const announced = await postBuildMetadataWithRetry(...place, body)
  if (!isLeft(announced)) {
    const { id } = announced.right
    begun = { ...begun, id }
    await changeNotes(userId, (notes) =>
      notes.map((note) => (isNoteOf(begun, note) ? { id, ...note } : note)),
    )
  }
  const isThere = !isLeft(announced) && (await putFile(announced.right.url, file, signal))
  attaching.delete(buildId)
  if (!isThere) {
    await takeBack(userId, begun, { apiAsyncParam })
    return left('failed')
  }
  await dropNote(userId, begun)
  return right({ ...announced.right, build_id: buildId, game_version_id: null })
}

/** By the id of their build. They go on when the member looks at something else, and can be cancelled on their return. */
const uploadsAtom = atom<ReadonlyMap<string, AbortController> | null>(null)

/** One upload at a time. Everybody who shows the attachment shows the new one then. */
export function useBuildUploadFile(build: BuildOfVersion) {
  const client = useQueryClient()
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const { userId } = useMember().user
  const notify = useNotify()
  const { map: uploads, setEntry, removeEntry } = useMapAtom(uploadsAtom)
  const running = uploads?.get(build.buildId)

  async function upload(file: File): Promise<void> {
    if (running) return
    if (file.size > MOST_BYTES) {
      notify.warn(t('AppComponent.build.exceeds20mbFile'))
      return
    }
    const stopper = new AbortController()
    setEntry(build.buildId, stopper)
    const end = await attach({ ...build, apiAsyncParam }, { userId, file, signal: stopper.signal })
    removeEntry(build.buildId)
    if (!isLeft(end)) {
      const queryKey = [...useBuildMetadata.key, attachmentsOf(build)]
      // The list may come late, or not at all.
      client.setQueryData<BuildMetadata[]>(queryKey, (known = []) => [...known, end.right])
      void client.invalidateQueries({ queryKey })
      notify.success(t('AppComponent.build.uploadSuccess'))
    } else if (!stopper.signal.aborted) notify.warn('Upload failed')
  }
  return { uploading: running !== undefined, upload, cancelUpload: () => running?.abort() }
}
