import { useNotify } from '../../foundation/overlay/overlay.ts'
import type { TrackDialogProps } from '../../installation/installation.ts'
import { useTrackDefaultDevkitDevicePersistor } from '../../page-shell/shared-state/devkits.ts'
import { t } from '../../texts/texts.ts'
import { TargetDialog } from './target-dialog.tsx'
import type { Target } from './targets.ts'
import { toKeep, useDefaultTarget } from './use-default-target.ts'

/** Chooses the default device or group for the builds of a track. */
export function AssignDeviceDialog({ track, onClose }: TrackDialogProps) {
  const { saveTrackDefaultDevkitDevice } = useTrackDefaultDevkitDevicePersistor()
  const assigned = useDefaultTarget(track)
  const notify = useNotify()

  async function assign(target: Target): Promise<void> {
    const isKept = await saveTrackDefaultDevkitDevice(track.id, { devkitDevice: toKeep(target) })
    if (isKept) onClose()
    else notify.warn('The default device could not be saved')
  }
  return (
    <TargetDialog
      title={t('InstallationView.dialog.assignDeviceFor.title', { trackName: track.name })}
      platformId={track.platform_id}
      assigned={assigned}
      emptyGroup={t('InstallationView.dialog.assignDeviceFor.error.noDevices')}
      question={{
        title: t('InstallationView.dialog.assignDeviceForConfirm.title'),
        ask: (deviceName) => t('InstallationView.dialog.assignDeviceForConfirm.content', { deviceName }),
      }}
      onChoose={(target) => void assign(target)}
      onClose={onClose}
    />
  )
}
