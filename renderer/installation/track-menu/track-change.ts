import { useNotify } from '../../foundation/overlay/overlay.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'

/**
 * What every dialog here does when its change has ended. Done: it says so, has the tracks read again and closes.
 * Refused: it says why, and stays with what the member has entered.
 *
 *   mutate(change, ending(t('AppComponent.renameTrackDialog.toast.success')))
 */
export function useEnding({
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
    onError: notify.failure,
  })
}
