import type { Track } from '../../../shared/api/tracks/records.ts'
import { t } from '../../texts/texts.ts'
import { TargetDialog } from './target-dialog.tsx'
import type { Target } from './targets.ts'

interface DeployToDialogProps {
  track: Track
  onDeploy(target: Target): void
  onClose(): void
}

/** Sends a build to a device or group once, without changing the default. */
export const DeployToDialog = ({ track, onDeploy, onClose }: DeployToDialogProps) => (
  <TargetDialog
    title={t('InstallationView.dialog.deployTo.title')}
    platformId={track.platform_id}
    emptyGroup={t('InstallationView.dialog.deployTo.noDevicesInGroup')}
    question={{
      title: t('InstallationView.dialog.deployToConfirm.title'),
      ask: (deviceName) => t('InstallationView.dialog.deployToConfirm.body', { deviceName }),
    }}
    onChoose={(target) => {
      onDeploy(target)
      onClose()
    }}
    onClose={onClose}
  />
)
