import { RichText, t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'

interface ForceConnectDialogProps {
  address: string
  onConnect(): void
  onClose(): void
  isBusy?: boolean
}

/** Asks before a devkit is taken from the member who is using it. */
export const ForceConnectDialog = ({
  address,
  onConnect,
  onClose,
  isBusy = false,
}: ForceConnectDialogProps) => (
  <FormDialog
    isQuestion
    isDestructive
    tint="warning"
    hasCloseIcon={false}
    title={t('GameInstallation.PS5.forceConnect')}
    action={t('GameInstallation.PS5.forceConnectButton')}
    onAction={onConnect}
    isBusy={isBusy}
    onClose={onClose}
  >
    <p>
      <RichText
        i18nKey="GameInstallation.PS5.InUsed"
        values={{ ipAddress: address }}
        components={{ 1: <b /> }}
      />
    </p>
  </FormDialog>
)
