import { focusManager, useQueryClient } from '@tanstack/react-query'
import { useEffect, useSyncExternalStore } from 'react'

import { repeat, systemClock } from '../../../shared/core/clock.ts'
import type { UploadPartProps } from '../../installation/installation.ts'
import { GameInstallationUploadingBuild, useBuildRecord } from '../../installation/installation.ts'
import { useUploadingBuildsByTrack } from '../../page-shell/shared-state/uploading-builds.ts'
import type { UploadTask } from '../engine/upload-task.ts'

/** Fills the middle of a track's card during an upload. */
export function TrackUploadProgress({ installation, isSmartBuild }: UploadPartProps) {
  const { track, destination } = installation
  const task = useUploadingBuildsByTrack<UploadTask>().data.get(track?.id ?? '')
  return task ? (
    <OwnUpload task={task} isSmartBuild={isSmartBuild} />
  ) : (
    <OthersUpload buildId={destination?.build.id} />
  )
}

const OTHERS_PAUSE_MS = 10_000

/** This hub gets no progress of a colleague's upload, so the card polls the build while the window is visible. */
function OthersUpload({ buildId }: { buildId: string | undefined }) {
  const queryClient = useQueryClient()
  useEffect(() => {
    const queryKey = [...useBuildRecord.key, { buildId }]
    return repeat(systemClock, OTHERS_PAUSE_MS, () => {
      if (focusManager.isFocused()) void queryClient.invalidateQueries({ queryKey }, { cancelRefetch: false })
    })
  }, [queryClient, buildId])
  return (
    <GameInstallationUploadingBuild
      totalFiles={0}
      totalUploadedFiles={0}
      isLoading={false}
      isShowProgress={false}
      onCancel={() => {}}
    />
  )
}

function OwnUpload({ task, isSmartBuild }: { task: UploadTask; isSmartBuild: boolean }) {
  const { progress, isCancelled } = useSyncExternalStore(task.subscribe, task.read)
  const { totalFile = 0, uploadedFile = 0, totalBytes = 0, uploadedBytes = 0 } = progress ?? {}
  return (
    <GameInstallationUploadingBuild
      totalFiles={isSmartBuild ? totalBytes : totalFile}
      totalUploadedFiles={isSmartBuild ? uploadedBytes : uploadedFile}
      isLoading={isCancelled}
      isShowProgress
      canCancelAtOnce
      onCancel={task.cancel}
    />
  )
}
