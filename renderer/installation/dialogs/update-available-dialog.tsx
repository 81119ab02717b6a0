import type { BuildOrder } from '../../installation-orchestration/installation-orchestration.ts'
import { formatBytes } from '../../../shared/text/sizes.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import { buildLabel } from '../face/describe-card.ts'
import type { CardQuestion } from '../jobs/card-jobs.ts'
import { AvailableDisk, InsufficientAlertMessage } from './available-disk.tsx'
import { GameInstallationCalculating } from './calculating.tsx'
import { useRoom } from './use-room.ts'

interface UpdateAvailableDialogProps extends CardQuestion<true> {
  order: BuildOrder
  buildSize: number
  /** The folder of the installed build. Empty if it is unknown. */
  folder: string
}

/** Shown when a link asks to play a build for which there is an update. */
export function UpdateAvailableDialog(props: UpdateAvailableDialogProps) {
  const { order, buildSize, folder, answer, close, isBusy } = props
  const room = useRoom(order, folder)
  const hasFigures = room.availableDisk.length > 0
  return (
    <FormDialog
      title={t('InstallationView.updateAvailableDialog.title')}
      action={t('common.update')}
      onAction={room.isCalculating || room.isInsufficient ? undefined : () => void answer(true)}
      isBusy={isBusy}
      onClose={close}
    >
      {room.isCalculating ? (
        <GameInstallationCalculating />
      ) : (
        <>
          <InsufficientAlertMessage availableDisk={room.availableDisk} />
          <p>{t('AppComponent.updateAvailableDialog.body', { buildName: buildLabel(order.to.build) })}</p>
          {hasFigures ? (
            <AvailableDisk availableDisk={room.availableDisk} />
          ) : (
            <p>
              {t('AppComponent.updateAvailableDialog.buildSize', {
                formattedSize: buildSize ? formatBytes(buildSize) : '0',
              })}
            </p>
          )}
        </>
      )}
    </FormDialog>
  )
}
