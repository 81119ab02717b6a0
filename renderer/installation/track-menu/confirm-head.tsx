import { useState } from 'react'

import { buildName } from '../../foundation/dates/dates.ts'
import { usePreferredDateFormat } from '../../foundation/state/state.ts'
import { useAddTrackBuild } from '../../page-shell/data/tracks.ts'
import type { TrackHistoryEntry } from '../../page-shell/data/tracks.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog, Property, PropertyList } from '../../widgets/screen/screen.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'
import { useEnding } from './track-change.ts'

interface TrackConfirmHeadDialogProps extends TrackDialogProps {
  head: TrackHistoryEntry
  chosen: TrackHistoryEntry
  /** Ends once the history shows its new first entry. */
  readHistory(): Promise<unknown>
}

/** Lies over the history, which stays open. */
export function TrackConfirmHeadDialog(props: TrackConfirmHeadDialogProps) {
  const { track, installation, head, chosen, readHistory } = props
  const { mutate, isLoading } = useAddTrackBuild()
  const { isUKDateFormat } = usePreferredDateFormat()
  const { namespace, game } = installation.gameInfo
  const [isReading, setIsReading] = useState(false)
  const end = useEnding(props)(t('AppComponent.trackConfirmHeadDialog.toast.success'))
  async function finish() {
    setIsReading(true)
    await readHistory()
    end.onSuccess()
  }
  const change = () =>
    void mutate(
      { namespace, gameId: game.id, trackId: track.id, build_id: chosen.build_id },
      { ...end, onSuccess: () => void finish() },
    )

  return (
    <FormDialog
      isQuestion
      title={t('AppComponent.trackConfirmHeadDialog.title')}
      action={t('common.change')}
      onAction={change}
      isBusy={isLoading || isReading}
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
