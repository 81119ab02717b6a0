import { isOvertaken, useBegun } from '../../foundation/backend/backend.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useUpdateTrack } from '../../page-shell/data/tracks.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'

/**
 * The callbacks that all dialogs of the track's menu share. On success they show a message and close the dialog. On an
 * error they show the reason and keep the dialog open, unless a colleague has changed the track. Both reload the
 * tracks.
 *
 *   mutate(change, ending(t('AppComponent.renameTrackDialog.toast.success')))
 */
export function useTrackChangeEnding({
  trackForceUpdate,
  onClose,
}: Pick<TrackDialogProps, 'trackForceUpdate' | 'onClose'>) {
  const notify = useNotify()
  return (success: string) => ({
    onSuccess() {
      notify.success(success)
      trackForceUpdate()
      onClose()
    },
    onError(failure: HookError) {
      notify.failure(failure)
      trackForceUpdate()
      if (isOvertaken(failure)) onClose()
    },
  })
}

type Fields = Parameters<ReturnType<typeof useUpdateTrack>['mutate']>[0]['wanted']

interface Callbacks {
  onSuccess(): void
  onError?(failure: HookError): void
}

/**
 * Saves only the fields that the member has changed since the dialog opened, and keeps colleagues' changes to the
 * others.
 */
export function useTrackEdit({ track, installation, trackForceUpdate }: TrackDialogProps, opened: Fields) {
  const { mutate, isLoading, error } = useUpdateTrack()
  const { begun, noteRefusal } = useBegun(opened)
  const { namespace, game } = installation.gameInfo
  const save = (wanted: Fields, { onSuccess, onError }: Callbacks) =>
    void mutate(
      { namespace, gameId: game.id, trackId: track.id, begun, wanted, onRepaired: trackForceUpdate },
      {
        onSuccess,
        onError(failure) {
          noteRefusal(failure)
          onError?.(failure)
        },
      },
    )
  return { save, isLoading, error }
}
