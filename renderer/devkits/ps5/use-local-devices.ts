import type { Device, DeviceGroup } from '../../../shared/api/devices/records.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { TOAST_MS, useNotify } from '../../foundation/overlay/overlay.ts'
import { useLocalDevicePersistor } from '../../page-shell/shared-state/devkits.ts'
import { t } from '../../texts/texts.ts'
import { findAddressFault } from '../kit/addresses.ts'
import { findFailureWords } from '../kit/failure-words.ts'
import { devkitWork } from '../kit/work.ts'
import { findDevkitOf } from '../playstation/devkits.ts'
import type { ConsoleDevkits } from '../playstation/devkits.ts'
import type { LocalDevices } from '../registry/registered-devices.tsx'
import { addMissing } from './add-missing.ts'

/** Identified by the ids of registered devices and groups, not by addresses. */
const useAddingWork = devkitWork<'adding'>()

/** Adds the studio's PS5 devkits to the target manager of this machine. */
export function useLocalDevices(devkits: ConsoleDevkits, platformId?: number): LocalDevices {
  const { isDoing, run } = useAddingWork()
  const { localDeviceGroupList, onSaveLocalDeviceGroup } = useLocalDevicePersistor({ platform: 'ps5' })
  const notify = useNotify()

  const addAll = (id: string, devices: readonly Device[]) =>
    run(id, 'adding', async () => {
      const faults = devices.flatMap(({ ip_address }) => findAddressFault(ip_address.trim()) ?? [])
      if (faults[0] && faults.length === devices.length) {
        notify.warn(faults[0], TOAST_MS)
        return
      }
      const added = await addMissing(devkits, devices)
      if (isLeft(added))
        notify.warn(findFailureWords(added.left) || t('ps5Manager.addToLocal.defaultError'), TOAST_MS)
      else notify.success(t('ps5Manager.addToLocal.success'), TOAST_MS)
    })

  async function addGroup(group: DeviceGroup, members: readonly Device[]): Promise<void> {
    const isKept = await onSaveLocalDeviceGroup(group.id, group, 'ps5')
    // Groups may contain devices of several platforms.
    const ofPlatform = members.filter(({ platform_id }) => platform_id === platformId)
    if (!isKept) notify.warn(t('ps5Manager.addToLocal.defaultError'), TOAST_MS)
    else if (ofPlatform.length > 0) await addAll(group.id, ofPlatform)
  }

  return {
    hasDevice: (device) => findDevkitOf(device, devkits) !== undefined,
    hasGroup: ({ id }) => id in localDeviceGroupList,
    isAdding: (id) => isDoing(id, 'adding'),
    addDevice: (device) => void addAll(device.id, [device]),
    addGroup: (group, members) => void addGroup(group, members),
  }
}
