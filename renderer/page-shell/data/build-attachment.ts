/** The one file that members can attach to a build. If there are several records, the last one counts. */
import { useQueryClient } from '@tanstack/react-query'
import { atom } from 'jotai'

import { fetchGameBuildMetadataList } from '../../../shared/api/metadata/operations.ts'
import type { BuildMetadata } from '../../../shared/api/metadata/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { cachedQuery, once } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useMapAtom } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { t } from '../../texts/texts.ts'
import { attachFile, attachmentsOf } from './calls/attachments.ts'
import type { BuildOfVersion } from './calls/attachments.ts'

const useBuildMetadata = cachedQuery('buildMetadata', once(fetchGameBuildMetadataList))

export function useBuildAttachment(build: BuildOfVersion, { enabled = true } = {}) {
  const { data, isFetching, isPlaceholderData } = useBuildMetadata({ ...attachmentsOf(build), enabled })
  // Placeholder data belongs to the build that was shown before.
  return { attachment: (!isPlaceholderData && data?.at(-1)) || null, isFetching }
}

const MOST_BYTES = 20 * 1024 * 1024

/**
 * The running uploads by build id. They continue when the member opens another page, and can be cancelled after
 * returning.
 */
const uploadsAtom = atom<ReadonlyMap<string, AbortController> | null>(null)

/** Uploads a build's attachment, one at a time. All components that show the attachment are updated afterwards. */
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
    const end = await attachFile({ ...build, apiAsyncParam }, { userId, file, signal: stopper.signal })
    removeEntry(build.buildId)
    if (!isLeft(end)) {
      const queryKey = [...useBuildMetadata.key, attachmentsOf(build)]
      // Add the attachment now, because the request below may be slow or fail.
      client.setQueryData<BuildMetadata[]>(queryKey, (known = []) => [...known, end.right])
      void client.invalidateQueries({ queryKey })
      notify.success(t('AppComponent.build.uploadSuccess'))
    } else if (!stopper.signal.aborted) notify.warn('Upload failed')
  }
  return { uploading: running !== undefined, upload, cancelUpload: () => running?.abort() }
}
