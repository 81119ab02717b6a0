import { BuildTargetHelper } from '../../../shared/api/builds/build-target.ts'
import { TrackWishDialog } from '../../installation-orchestration/automation/automation.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'

export const AutoUpdateDialog = ({ track, installation: { target }, onClose }: TrackDialogProps) =>
  target && (
    <TrackWishDialog
      trackId={track.id}
      platformName={BuildTargetHelper.toPlatformArch(target).platform}
      onClose={onClose}
    />
  )
