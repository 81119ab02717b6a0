import { isLeft } from '../../../shared/core/result.ts'
import { isOvertaken } from '../../foundation/backend/backend.ts'
import { buildName } from '../../foundation/dates/dates.ts'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { usePreferredDateFormat } from '../../foundation/state/state.ts'
import { useAddTrackBuild } from '../../page-shell/data/tracks.ts'
import type { TrackHistoryEntry } from '../../page-shell/data/tracks.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog, Property, PropertyList } from '../../widgets/screen/screen.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'
import { useTrackChangeEnding } from './track-change.ts'

interface TrackConfirmHeadDialogProps extends TrackDialogProps {
  head: TrackHistoryEntry
  chosen: TrackHistoryEntry
  /** Reloads the history. Resolves when it shows the new head. */
  readHistory(): Promise<unknown>
}

/** Opens above the history, which stays open. */
export function TrackConfirmHeadDialog(props: TrackConfirmHeadDialogProps) {
  const { track, installation, head, chosen, readHistory } = props
  const { mutate } = useAddTrackBuild()
  const { isUKDateFormat } = usePreferredDateFormat()
  const { namespace, game } = installation.gameInfo
  const { isBusy, run } = useTask()
  const end = useTrackChangeEnding(props)(t('AppComponent.trackConfirmHeadDialog.toast.success'))
  async function change() {
    const place = { namespace, gameId: game.id, trackId: track.id }
    const wanted = { ...place, before: head.build_id, build_id: chosen.build_id }
    const changed = await mutate(wanted, {
      onError(failure) {
        end.onError(failure)
        if (isOvertaken(failure)) void readHistory()
      },
    })
    if (!changed || isLeft(changed)) return
    await readHistory()
    end.onSuccess()
  }

  return (
    <FormDialog
      isQuestion
      title={t('AppComponent.trackConfirmHeadDialog.title')}
      action={t('common.change')}
      onAction={() => run(change)}
      isBusy={isBusy}
      onClose={props.onClose}
    >
      <PropertyList>
        <Property name={t('common.from')}>{buildName(head, isUKDateFormat)}</Property>
        <Property name={t('common.to')}>{buildName(chosen, isUKDateFormat)}</Property>
      </PropertyList>
      <p>{t('AppComponent.trackConfirmHeadDialog.areYouSure')}</p>
    </FormDialog>
  )
}
