import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import type { ReactNode } from 'react'

import { BaseAppEvent } from '../../shared/core/events.ts'
import { useAPIAsyncParamContextNonAborting } from '../foundation/bridge/api-async-param.tsx'
import { useMember } from '../foundation/state/state.ts'
import { useBuildRecord } from '../installation/installation.ts'
import { takeBackAttachments } from '../page-shell/data/calls/attachments.ts'
import { useUploadingBuildsByTrack } from '../page-shell/shared-state/uploading-builds.ts'
import { useFailureNotice } from './dialogs/failure-notice.tsx'
import { DropTargetsProvider } from './drop/drop-targets.tsx'
import { makeUploadDesk } from './engine/upload-desk.ts'
import type { UploadTask } from './engine/upload-task.ts'
import { UploadsContext } from './uploads-context.ts'
import type { Uploads } from './uploads-context.ts'

/** Keeps uploads running on every page for as long as the member is signed in. */
export function UploadsProvider({ children }: { children: ReactNode }) {
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const { userId } = useMember().user
  const { addNewUploadingBuild, removeUploadingBuild } = useUploadingBuildsByTrack<UploadTask>()
  const failureNotice = useFailureNotice()
  const queryClient = useQueryClient()

  const [uploads] = useState((): Uploads => {
    const events: Uploads['events'] = new BaseAppEvent()
    const desk = makeUploadDesk({
      apiAsyncParam,
      userId,
      show: addNewUploadingBuild,
      hide: removeUploadingBuild,
      onTrackChange(buildId) {
        const queryKey = buildId ? [...useBuildRecord.key, { buildId }] : useBuildRecord.key
        void queryClient.invalidateQueries({ queryKey })
        events.emit('trackChange', null)
      },
      onFailure: failureNotice.show,
    })
    return { ...desk, events }
  })
  const goOn = useEffectEvent(() => {
    void uploads.resume()
    void takeBackAttachments(userId, { apiAsyncParam })
  })
  useEffect(() => goOn(), [])
  return (
    <UploadsContext value={uploads}>
      <DropTargetsProvider>{children}</DropTargetsProvider>
      {failureNotice.details}
    </UploadsContext>
  )
}
