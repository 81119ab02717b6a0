import type { Track } from '../../../shared/api/tracks/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useChosenDevices } from '../../page-shell/data/devices.ts'
import { useTrackDefaultDevkitDevicePersistor } from '../../page-shell/shared-state/devkits.ts'
import { t } from '../../texts/texts.ts'
import { onPlatform } from './targets.ts'
import type { Target } from './targets.ts'

/** Where the member wants the builds of a track to go. */
export function useDefaultTarget(track: Track) {
  const { defaultDevkitDevice } = useTrackDefaultDevkitDevicePersistor()
  const kept = defaultDevkitDevice[track.id]?.devkitDevice
  const { fetchData } = useChosenDevices()
  const { namespace } = useMember()
  const notify = useNotify()
  if (!kept) return null

  const { type } = kept
  const { id, name } = type === 'device' ? kept.device : kept.deviceGroup
  return {
    type,
    id,
    name,
    /** Of a single device. */
    address: type === 'device' ? kept.device.ipAddress.trim() : null,
    /** As the studio has it now. Null once the member was told that nothing can go there. */
    async find(): Promise<Target | null> {
      const answer = await fetchData({ namespace, chosen: { type, id } })
      if (!answer) return null
      if (isLeft(answer)) {
        if (ExtendedFetchErrorsHelper.matchHTTPError(answer.left, StatusCodes.NOT_FOUND))
          notify.warn(`“${name}” is no longer registered`)
        else notify.failure(answer.left)
        return null
      }
      const devices = onPlatform(answer.right, track.platform_id)
      const [device] = devices
      if (device) return type === 'device' ? { type, device } : { type, group: { id, name }, devices }
      notify.warn(t('InstallationView.dialog.deployTo.noDevicesInGroup'))
      return null
    },
  }
}
