/** The one file that members may attach to a build: the last record of its kind counts. */
import { useQueryClient } from '@tanstack/react-query'
import { atom } from 'jotai'

import { fetchGameBuildMetadataList } from '../../../shared/api/metadata/operations.ts'
import type { BuildMetadata } from '../../../shared/api/metadata/records.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { cachedQuery, once } from '../../foundation/backend/backend.ts'
import type { Caller } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useMapAtom } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { t } from '../../texts/texts.ts'
import { deleteBuildMetadataByIdWithRetry, postBuildMetadataWithRetry } from './calls/builds.ts'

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

/** The storage takes the file without the member's token: the address is signed. */
async function putFile(url: string, file: File, signal: AbortSignal): Promise<boolean> {
  try {
    return (await fetch(url, { method: 'PUT', body: file, signal })).ok
  } catch {
    return false
  }
}

type Attached = Result<'failed', BuildMetadata>

async function attach(
  { namespace, gameId, versionId, buildId, apiAsyncParam }: BuildOfVersion & Caller,
  file: File,
  signal: AbortSignal,
): Promise<Attached> {
  const place = [apiAsyncParam, namespace, gameId, versionId, buildId] as const
  const body = { build_id: buildId, type: 'buildAttachment', filename: file.name }
  const announced = await postBuildMetadataWithRetry(...place, body, signal)
  if (isLeft(announced)) return left('failed')
  const record = { ...announced.right, build_id: buildId, game_version_id: null }
  if (await putFile(record.url, file, signal)) return right(record)
  // A record without its file would take the place of the attachment before.
  await deleteBuildMetadataByIdWithRetry(...place, record.id)
  return left('failed')
}

/** By the id of their build. They go on when the member looks at something else, and can be cancelled on their return. */
const uploadsAtom = atom<ReadonlyMap<string, AbortController> | null>(null)

/** One upload at a time. Everybody who shows the attachment shows the new one then. */
export function useBuildUploadFile(build: BuildOfVersion) {
  const client = useQueryClient()
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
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
    const end = await attach({ ...build, apiAsyncParam }, file, stopper.signal)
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
