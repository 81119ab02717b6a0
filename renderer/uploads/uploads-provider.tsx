import { useQueryClient } from '@tanstack/react-query'
import { createContext, useEffect, useState } from 'react'
import type { ReactNode } from 'react'

import { createCrashableProviderProxy } from '../../shared/core/clean-up.ts'
import { BaseAppEvent } from '../../shared/core/events.ts'
import { useAPIAsyncParamContextNonAborting } from '../foundation/bridge/api-async-param.tsx'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { useMember } from '../foundation/state/state.ts'
import { useBuildRecord } from '../installation/installation.ts'
import { useUploadingBuildsByTrack } from '../page-shell/shared-state/channel-management.ts'
import { describeUploadFailure } from './engine/describe-failure.ts'
import { makeUploadDesk } from './engine/upload-desk.ts'
import type { UploadDesk } from './engine/upload-desk.ts'
import type { UploadTask } from './engine/upload-task.ts'

interface Uploads extends UploadDesk {
  /** "trackChange": a track delivers another build, or the files of its build are there now. */
  events: BaseAppEvent<{ trackChange: null }>
}

const UploadsContext = createContext(createCrashableProviderProxy<Uploads>('Uploads'))

/** Uploads go on whatever the member looks at, as long as they are signed in. */
export function UploadsProvider({ children }: { children: ReactNode }) {
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const { userId } = useMember().user
  const { addNewUploadingBuild, removeUploadingBuild } = useUploadingBuildsByTrack<UploadTask>()
  const notify = useNotify()
  const queryClient = useQueryClient()

  const [uploads] = useState((): Uploads => {
    const events: Uploads['events'] = new BaseAppEvent()
    const desk = makeUploadDesk({
      apiAsyncParam,
      userId,
      show: addNewUploadingBuild,
      hide: removeUploadingBuild,
      onTrackChange() {
        void queryClient.invalidateQueries({ queryKey: useBuildRecord.key })
        events.emit('trackChange', null)
      },
      onFailure(failure) {
        const text = describeUploadFailure(failure)
        if (text) notify.warn(text)
      },
    })
    return { ...desk, events }
  })
  useEffect(() => void uploads.resume(), [uploads])
  return <UploadsContext value={uploads}>{children}</UploadsContext>
}
