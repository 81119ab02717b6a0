import { anything } from '../../core/codec.ts'
import { bodyParams, operation, rest } from '../operation/operation.ts'
import {
  DeviceCodec,
  DeviceGroupCodec,
  DeviceGroupMemberListCodec,
  GetDeviceGroupListResponseCodec,
  GetDeviceListResponseCodec,
} from './records.ts'

const DEVICES = 'channel/namespaces/{namespace}/devices'
const GROUPS = 'channel/namespaces/{namespace}/device-groups'

export interface DeviceSearch {
  search?: string
  limit?: number
  offset?: number
}

export interface DeviceChange {
  name: string
  description: string
  ip_address: string
}

export interface DeviceGroupFields {
  name: string
  description: string
}

/** Lists the devices of one platform. */
export const fetchDeviceList = operation(`GET ${DEVICES}`, GetDeviceListResponseCodec, {
  query: rest<{ platformType: number } & DeviceSearch>(),
})

export const createDevice = operation(`POST ${DEVICES}`, DeviceCodec, {
  body: bodyParams<DeviceChange & { platform_id: number }>,
})

export const fetchDevice = operation(`GET ${DEVICES}/{deviceId}`, DeviceCodec)
export const updateDevice = operation(`PUT ${DEVICES}/{deviceId}`, anything, {
  body: bodyParams<DeviceChange>,
})
export const deleteDevice = operation(`DELETE ${DEVICES}/{deviceId}`, anything)

export const fetchDeviceGroupList = operation(`GET ${GROUPS}`, GetDeviceGroupListResponseCodec, {
  query: rest<DeviceSearch>(),
})

export const createDeviceGroup = operation(`POST ${GROUPS}`, DeviceGroupCodec, {
  body: bodyParams<DeviceGroupFields>,
})

export const fetchDeviceGroup = operation(`GET ${GROUPS}/{deviceGroupId}`, DeviceGroupCodec)
export const updateDeviceGroup = operation(`PUT ${GROUPS}/{deviceGroupId}`, anything, {
  body: bodyParams<DeviceGroupFields>,
})
export const deleteDeviceGroup = operation(`DELETE ${GROUPS}/{deviceGroupId}`, anything)

export const fetchDeviceGroupMemberList = operation(
  `GET ${GROUPS}/{deviceGroupId}/members`,
  DeviceGroupMemberListCodec,
)

/** Replaces all members of the group. `members` are device ids. */
export const createDeviceGroupMember = operation(`POST ${GROUPS}/{deviceGroupId}/members`, anything, {
  body: bodyParams<{ members: string[] }>,
})
