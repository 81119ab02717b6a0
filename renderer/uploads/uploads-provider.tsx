import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import type { ReactNode } from 'react'

import { BaseAppEvent } from '../../shared/core/events.ts'
import { useAPIAsyncParamContextNonAborting } from '../foundation/bridge/api-async-param.tsx'
import { ToastNotificationSuite, UNTIL_CLOSED_MS } from '../foundation/overlay/overlay.ts'
import { useMember } from '../foundation/state/state.ts'
import { useBuildRecord } from '../installation/installation.ts'
import { takeBackAttachments } from '../page-shell/data/build-attachment.ts'
import { useUploadingBuildsByTrack } from '../page-shell/shared-state/uploading-builds.ts'
import { DropTargetsProvider } from './drop/drop-targets.tsx'
import { UploadFailedDialog } from './dialogs/state-dialog.tsx'
import { describeUploadFailure, explainUploadFailure, hasLongLog } from './engine/describe-failure.ts'
import { makeUploadDesk } from './engine/upload-desk.ts'
import type { UploadFailure } from './engine/upload-records.ts'
import type { UploadTask } from './engine/upload-task.ts'
import { Button, ButtonVariant } from '../widgets/screen/screen.ts'
import { UploadsContext } from './uploads-context.ts'
import type { Uploads } from './uploads-context.ts'

/** Keeps uploads running on every page for as long as the member is signed in. */
export function UploadsProvider({ children }: { children: ReactNode }) {
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const { userId } = useMember().user
  const { addNewUploadingBuild, removeUploadingBuild } = useUploadingBuildsByTrack<UploadTask>()
  const toasts = ToastNotificationSuite.use()
  const [failureToRead, setFailureToRead] = useState<UploadFailure | null>(null)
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
      onFailure(failure) {
        const text = describeUploadFailure(failure)
        if (!text) return
        toasts?.add({
          content: hasLongLog(failure) ? (
            <>
              {text}{' '}
              <Button buttonVariant={ButtonVariant.link} onClick={() => setFailureToRead(failure)}>
                Show details
              </Button>
            </>
          ) : (
            text
          ),
          type: ToastNotificationSuite.Type.negative,
          enableCloseIcon: true,
          timeOut: UNTIL_CLOSED_MS,
        })
      },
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
      {failureToRead && (
        <UploadFailedDialog
          text={explainUploadFailure(failureToRead)}
          onClose={() => setFailureToRead(null)}
        />
      )}
    </UploadsContext>
  )
}
