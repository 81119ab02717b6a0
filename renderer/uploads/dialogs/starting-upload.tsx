import { useEffect, useSyncExternalStore } from 'react'
import type { ComponentProps } from 'react'

import { t } from '../../texts/texts.ts'
import { explainUploadFailure } from '../engine/describe-failure.ts'
import { UploadStageNames } from '../engine/upload-records.ts'
import type { UploadState } from '../engine/upload-records.ts'
import type { UploadTask } from '../engine/upload-task.ts'
import { UploadFailedDialog, UploadWaitingDialog } from './state-dialog.tsx'

const { _4_binaryUploadReadinessAwait, _5_done } = UploadStageNames

/** From here on the track's card shows the upload, or the upload was cancelled and has left nothing. */
function isOver({ stage, progress, areSent, failure, isRunning }: UploadState): boolean {
  if (failure) return !isRunning && explainUploadFailure(failure) === ''
  // Until the tool has counted the files, it may still refuse them. Then the member can go back to the form.
  const isAccepted = areSent || (progress !== null && progress.totalFile > 0)
  return stage === _5_done || (stage === _4_binaryUploadReadinessAwait && isAccepted)
}

function describeWait({ stage }: UploadState, isNewTrack: boolean): string {
  if (stage === _4_binaryUploadReadinessAwait) {
    return t('UploadInitializerComponent.pleaseWaitInfo.preparingUpload')
  }
  return isNewTrack
    ? t('UploadInitializerComponent.pleaseWaitInfo.buildAndTrackCreation')
    : t('UploadInitializerComponent.pleaseWaitInfo.buildCreation')
}

interface StartingUploadProps {
  task: UploadTask
  isNewTrack: boolean
  /** Called when the member closes the dialog with the failure. */
  onFailure(): void
  /** Called when the member wants to go back to the form and change it. */
  onBack(): void
  onClose(): void
}

/** Shows the upload until its track's card takes over, or until it has failed. */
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
  // The dialog closes at once. What the upload has made is removed in the background.
  function cancel() {
    task.cancel()
    onClose()
  }
  function findAction(): ComponentProps<typeof UploadFailedDialog>['action'] {
    // The upload goes on without a track, or has finished. Without a track no card shows it, so it can only be
    // cancelled here.
    if (failure?.kind === 'HEAD_NOT_SET')
      return isRunning && !isCancelled ? { label: 'Cancel Upload', onClick: task.cancel } : undefined
    return { label: 'Back to Form', onClick: goBack }
  }
  return failure ? (
    <UploadFailedDialog text={explainUploadFailure(failure)} onClose={confirm} action={findAction()} />
  ) : (
    <UploadWaitingDialog text={describeWait(state, isNewTrack)} onCancel={cancel} />
  )
}
