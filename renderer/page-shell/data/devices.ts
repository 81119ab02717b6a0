/**
 * The devkits and groups of devkits that a studio shares. Whoever changes them has what became old read again:
 *
 *   client.invalidateQueries({ queryKey: useDeviceList.key })
 *
 * A device leaves its groups when it is deleted, and a group counts its members. So a deletion makes the groups old,
 * too, and a change of members the list of groups.
 */
import {
  createDevice,
  createDeviceGroup,
  createDeviceGroupMember,
  deleteDevice,
  deleteDeviceGroup,
  fetchDeviceGroupList,
  fetchDeviceGroupMemberList,
  fetchDeviceList,
  updateDevice,
  updateDeviceGroup,
} from '../../../shared/api/devices/operations.ts'
import {
  GetDeviceGroupListResponseCodec,
  GetDeviceListResponseCodec,
} from '../../../shared/api/devices/records.ts'
import { cachedQuery, everyLinkedPage, mutation, once } from '../../foundation/backend/backend.ts'

/** The devices of one platform. */
export const useDeviceList = cachedQuery(
  'deviceList',
  everyLinkedPage(once(fetchDeviceList), GetDeviceListResponseCodec),
)
export const useCreateDevice = mutation(once(createDevice), { gives: 'reply' })
export const useUpdateDevice = mutation(once(updateDevice))
export const useDeleteDevice = mutation(once(deleteDevice))

/** Groups belong to no platform. */
export const useDeviceGroupList = cachedQuery(
  'deviceGroupList',
  everyLinkedPage(once(fetchDeviceGroupList), GetDeviceGroupListResponseCodec),
)
export const useDeviceGroupMemberList = cachedQuery('deviceGroupMemberList', once(fetchDeviceGroupMemberList))
export const useCreateDeviceGroup = mutation(once(createDeviceGroup), { gives: 'reply' })
export const useUpdateDeviceGroup = mutation(once(updateDeviceGroup))
export const useDeleteDeviceGroup = mutation(once(deleteDeviceGroup))
/** Replaces the whole membership. */
export const useCreateDeviceGroupMembers = mutation(once(createDeviceGroupMember))
