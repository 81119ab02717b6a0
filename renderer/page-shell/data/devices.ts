/**
 * The devkits and groups of devkits that a studio shares. After a change, invalidate the lists that it affects:
 *
 *   client.invalidateQueries({ queryKey: useDeviceList.key })
 *
 * Deleting a device also removes it from its groups, so the groups have to be loaded again too. A change of a group's
 * members affects the list of groups, which contains their number.
 */
import {
  createDevice,
  createDeviceGroup,
  createDeviceGroupMember,
  deleteDevice,
  deleteDeviceGroup,
  fetchDevice,
  fetchDeviceGroup,
  fetchDeviceGroupList,
  fetchDeviceGroupMemberList,
  fetchDeviceList,
  updateDevice,
  updateDeviceGroup,
} from '../../../shared/api/devices/operations.ts'
import type { DeviceChange, DeviceGroupFields } from '../../../shared/api/devices/operations.ts'
import {
  GetDeviceGroupListResponseCodec,
  GetDeviceListResponseCodec,
} from '../../../shared/api/devices/records.ts'
import type { Device, DeviceGroup } from '../../../shared/api/devices/records.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import { mapRight } from '../../../shared/core/result.ts'
import {
  cachedQuery,
  deleteIfStill,
  editNow,
  everyLinkedPage,
  fetchState,
  makeNamed,
  mutation,
  once,
} from '../../foundation/backend/backend.ts'
import type { Edited, OfNamespace, Repairable } from '../../foundation/backend/backend.ts'

interface OneDevice extends OfNamespace {
  deviceId: string
}

interface OneGroup extends OfNamespace {
  deviceGroupId: string
}

const fetchDevices = everyLinkedPage(once(fetchDeviceList), GetDeviceListResponseCodec)
const fetchGroups = everyLinkedPage(once(fetchDeviceGroupList), GetDeviceGroupListResponseCodec)

/** The devices of one platform. */
export const useDeviceList = cachedQuery('deviceList', fetchDevices)
export const useCreateDevice = mutation(
  makeNamed(once(createDevice), async ({ apiAsyncParam, namespace, bodyParams }) =>
    mapRight(
      await fetchDevices({ apiAsyncParam, namespace, platformType: bodyParams.platform_id }),
      (devices) =>
        devices.find(
          ({ name, ip_address }) => name === bodyParams.name && ip_address === bodyParams.ip_address,
        ),
    ),
  ),
  { gives: 'reply' },
)
export const useUpdateDevice = mutation(
  ({ begun, wanted, onRepaired, ...one }: OneDevice & Edited<DeviceChange> & Repairable) =>
    editNow<Device, DeviceChange, unknown>({
      read: () => once(fetchDevice)(one),
      begun,
      wanted,
      kept: { ...one, record: `device ${one.deviceId}`, onRepaired },
      write: ({ name, description, ip_address }) =>
        once(updateDevice)({ ...one, bodyParams: { name, description, ip_address } }),
    }),
)
/** `name` is the name in the question that the member has confirmed. */
export const useDeleteDevice = mutation(({ name, ...one }: OneDevice & { name: string }) =>
  deleteIfStill({
    read: () => once(fetchDevice)(one),
    isStill: (now) => now.name === name,
    act: () => once(deleteDevice)(one),
  }),
)

/** The groups of all platforms, since groups don't belong to one. */
export const useDeviceGroupList = cachedQuery('deviceGroupList', fetchGroups)
export const useDeviceGroupMemberList = cachedQuery('deviceGroupMemberList', once(fetchDeviceGroupMemberList))
export const useCreateDeviceGroup = mutation(
  makeNamed(once(createDeviceGroup), async ({ apiAsyncParam, namespace, bodyParams }) =>
    mapRight(await fetchGroups({ apiAsyncParam, namespace }), (groups) =>
      groups.find(
        // A group with the same name but other details belongs to a colleague.
        ({ name, description, total_members }) =>
          name === bodyParams.name && description === bodyParams.description && total_members === 0,
      ),
    ),
  ),
  { gives: 'reply' },
)
export const useUpdateDeviceGroup = mutation(
  ({ begun, wanted, onRepaired, ...one }: OneGroup & Edited<DeviceGroupFields> & Repairable) =>
    editNow<DeviceGroup, DeviceGroupFields, unknown>({
      read: () => once(fetchDeviceGroup)(one),
      begun,
      wanted,
      kept: { ...one, record: `device group ${one.deviceGroupId}`, onRepaired },
      write: ({ name, description }) =>
        once(updateDeviceGroup)({ ...one, bodyParams: { name, description } }),
    }),
)
type SeenGroup = OneGroup & Pick<DeviceGroup, 'name' | 'total_members'>

/** Deletes the group only if colleagues haven't added or removed devices since the member confirmed. */
export const useDeleteDeviceGroup = mutation(({ name, total_members, ...one }: SeenGroup) =>
  deleteIfStill({
    read: () => once(fetchDeviceGroup)(one),
    isStill: (now) => now.name === name && now.total_members === total_members,
    act: () => once(deleteDeviceGroup)(one),
  }),
)

interface MemberChange extends OneGroup, Repairable {
  added?: readonly string[]
  removed?: readonly string[]
}

const changeMembersInTurn = inTurn()

/** The backend replaces the whole list of members, so the current one is read first. */
export const useChangeDeviceGroupMembers = mutation(
  ({ added = [], removed = [], onRepaired, ...group }: MemberChange) =>
    changeMembersInTurn(() =>
      editNow({
        read: async () =>
          mapRight(await once(fetchDeviceGroupMemberList)(group), ({ members }) => ({
            members: members.map(({ id }) => id),
          })),
        begun: { members: [...removed] },
        wanted: { members: [...added] },
        kept: { ...group, record: `members of ${group.deviceGroupId}`, onRepaired },
        write: (bodyParams) => once(createDeviceGroupMember)({ ...group, bodyParams }),
      }),
    ),
)

interface ChosenDevices extends OfNamespace {
  chosen: { type: 'device' | 'group'; id: string }
}

/** Loads the current records of a device, or of a group's devices, that the member chose earlier. */
export const useChosenDevices = fetchState(async ({ chosen, ...asked }: ChosenDevices) => {
  if (chosen.type === 'device')
    return mapRight(await once(fetchDevice)({ ...asked, deviceId: chosen.id }), (device) => [device])
  const group = await once(fetchDeviceGroupMemberList)({ ...asked, deviceGroupId: chosen.id })
  return mapRight(group, ({ members }) => members)
})
