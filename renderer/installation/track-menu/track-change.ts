import { isOvertaken, useBegun } from '../../foundation/backend/backend.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useUpdateTrack } from '../../page-shell/data/tracks.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'

/**
 * What every dialog here does when its change has ended. Done: it says so, has the tracks read again and closes.
 * Refused: it says why, and stays with what the member has entered, unless a colleague has changed what it is about.
 * The card behind it shows the track as it is now, in either case.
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

/** Changes some fields of the track, with which the dialog has opened, and leaves the others to colleagues. */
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
