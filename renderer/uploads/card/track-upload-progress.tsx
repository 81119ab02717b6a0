import { useSyncExternalStore } from 'react'

import type { UploadPartProps } from '../../installation/installation.ts'
import { GameInstallationUploadingBuild } from '../../installation/installation.ts'
import { useUploadingBuildsByTrack } from '../../page-shell/shared-state/channel-management.ts'
import type { UploadTask } from '../engine/upload-task.ts'

/** In the middle of a track's card. Somebody else's upload is one of which this hub knows nothing more. */
export function TrackUploadProgress({ installation: { track }, isSmartBuild }: UploadPartProps) {
  const task = useUploadingBuildsByTrack<UploadTask>().data.get(track?.id ?? '')
  return task ? (
    <OwnUpload task={task} isSmartBuild={isSmartBuild} />
  ) : (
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
      onCancel={task.cancel}
    />
  )
}
