import { removeTrackLocalLaunchArgumentV2 } from '../../launch-options/launch-options.tsx'
import { useDeleteTrack } from '../../page-shell/data/tracks.ts'
import { RichText, t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'
import { useTrackChangeEnding } from './track-change.ts'
import styles from './track-menu.module.css'

export function DeleteTrackDialog(props: TrackDialogProps) {
  const { track, installation, onClose } = props
  const { mutate, isLoading } = useDeleteTrack()
  const { onSuccess, onError } = useTrackChangeEnding(props)(
    t('AppComponent.deleteTrackDialog.toast.success', { track: track.name }),
  )
  const { namespace, game } = installation.gameInfo

  const remove = () =>
    void mutate(
      { namespace, gameId: game.id, track },
      {
        onError,
        onSuccess() {
          void removeTrackLocalLaunchArgumentV2({ trackId: track.id })
          onSuccess()
        },
      },
    )

  return (
    <FormDialog
      isQuestion
      title={t('AppComponent.deleteTrackDialog.title')}
      action={t('common.delete')}
      isDestructive
      onAction={remove}
      isBusy={isLoading}
      onClose={onClose}
    >
      <p>
        <RichText
          i18nKey="AppComponent.deleteTrackDialog.description"
          values={{ trackName: track.name }}
          components={{ 1: <strong className={styles.bad} />, 3: <b /> }}
        />
      </p>
      <p>{t('AppComponent.deleteTrackDialog.confirmDeleteTrackNote')}</p>
    </FormDialog>
  )
}
