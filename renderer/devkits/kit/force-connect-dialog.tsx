import { RichText, t } from '../../texts/texts.ts'
import { ConfirmationDialog } from '../../widgets/screen/screen.ts'

interface ForceConnectDialogProps {
  address: string
  onConnect(): void
  onClose(): void
  isBusy?: boolean
}

/** Before a devkit is taken from the member who works with it. */
export const ForceConnectDialog = ({
  address,
  onConnect,
  onClose,
  isBusy = false,
}: ForceConnectDialogProps) => (
  <ConfirmationDialog
    titleDialog={t('GameInstallation.PS5.forceConnect')}
    bodyDialog={
      <p>
        <RichText
          i18nKey="GameInstallation.PS5.InUsed"
          values={{ ipAddress: address }}
          components={{ 1: <b /> }}
        />
      </p>
    }
    confirmButtonText={t('GameInstallation.PS5.forceConnectButton')}
    disabled={isBusy}
    onAccept={onConnect}
    onClose={onClose}
  />
)
