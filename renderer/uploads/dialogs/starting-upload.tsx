import { useEffect, useSyncExternalStore } from 'react'

import { t } from '../../texts/texts.ts'
import { explainUploadFailure } from '../engine/describe-failure.ts'
import { UploadStageNames } from '../engine/upload-records.ts'
import type { UploadState } from '../engine/upload-records.ts'
import type { UploadTask } from '../engine/upload-task.ts'
import { UploadFailedDialog, UploadWaitingDialog } from './state-dialog.tsx'

const { _4_binaryUploadReadinessAwait, _5_done } = UploadStageNames

/** From here on the track's card shows the rest, or there is nothing to tell, and everything is as it was. */
const isOver = ({ stage, failure, isRunning }: UploadState): boolean =>
  failure
    ? !isRunning && explainUploadFailure(failure) === ''
    : stage === _4_binaryUploadReadinessAwait || stage === _5_done

interface StartingUploadProps {
  task: UploadTask
  isNewTrack: boolean
  /** It has come to nothing, and the member has read why. */
  onFailure(): void
  onClose(): void
}

/** Shows the upload until its track's card does, or until it has come to nothing. */
export function StartingUpload({ task, isNewTrack, onFailure, onClose }: StartingUploadProps) {
  const state = useSyncExternalStore(task.subscribe, task.read)
  const { failure, isRunning, isCancelled } = state
  useEffect(() => task.watch(), [task])
  const hasNothingToTell = isOver(state)
  useEffect(() => {
    if (hasNothingToTell) onClose()
  }, [hasNothingToTell, onClose])

  function confirm() {
    task.confirm()
    if (!isRunning) onFailure()
    onClose()
  }
  // What has been made until then is taken back without the dialog.
  function cancel() {
    task.cancel()
    onClose()
  }
  return failure ? (
    <UploadFailedDialog
      text={explainUploadFailure(failure)}
      onClose={confirm}
      // No card shows what goes on without a track.
      {...(isRunning && !isCancelled && { onCancelUpload: task.cancel })}
    />
  ) : (
    <UploadWaitingDialog
      text={
        isNewTrack
          ? t('UploadInitializerComponent.pleaseWaitInfo.buildAndTrackCreation')
          : t('UploadInitializerComponent.pleaseWaitInfo.buildCreation')
      }
      onCancel={cancel}
    />
  )
}
