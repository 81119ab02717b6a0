import { useEffect, useSyncExternalStore } from 'react'
import type { ComponentProps } from 'react'

import { t } from '../../texts/texts.ts'
import { explainUploadFailure } from '../engine/describe-failure.ts'
import { UploadStageNames } from '../engine/upload-records.ts'
import type { UploadState } from '../engine/upload-records.ts'
import type { UploadTask } from '../engine/upload-task.ts'
import { UploadFailedDialog, UploadWaitingDialog } from './state-dialog.tsx'

const { _4_binaryUploadReadinessAwait, _5_done } = UploadStageNames

/** The track's card shows the rest from here on, or the upload was cancelled and has left nothing. */
const isOver = ({ stage, failure, isRunning }: UploadState): boolean =>
  failure
    ? !isRunning && explainUploadFailure(failure) === ''
    : stage === _4_binaryUploadReadinessAwait || stage === _5_done

interface StartingUploadProps {
  task: UploadTask
  isNewTrack: boolean
  /** The member has read why it has failed, and closes it. */
  onFailure(): void
  /** The member has read why it has failed, and wants to change what they have filled in. */
  onBack(): void
  onClose(): void
}

/** Shows the upload until its track's card does, or until it has failed. */
export function StartingUpload({ task, isNewTrack, onFailure, onBack, onClose }: StartingUploadProps) {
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
  function goBack() {
    task.confirm()
    onBack()
  }
  // The member need not wait until everything that was made for it is removed.
  function cancel() {
    task.cancel()
    onClose()
  }
  function findAction(): ComponentProps<typeof UploadFailedDialog>['action'] {
    // The files are on their way all the same, or have arrived. No card shows an upload without a track.
    if (failure?.kind === 'HEAD_NOT_SET')
      return isRunning && !isCancelled ? { label: 'Cancel Upload', onClick: task.cancel } : undefined
    return { label: 'Back to Form', onClick: goBack }
  }
  return failure ? (
    <UploadFailedDialog text={explainUploadFailure(failure)} onClose={confirm} action={findAction()} />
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
