/** The devkits that a studio shares, and their groups. */
import { list, nullable, number, record, text } from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { ResponseBodyWithPagination } from '../../request/pagination.ts'

export const DeviceCodec = record(
  {
    created_at: text,
    deleted_at: nullable(text),
    description: text,
    id: text,
    /** An IP address or a host name. */
    ip_address: text,
    name: text,
    platform_id: number,
    updated_at: text,
  },
  'Device',
)
export type Device = TypeOf<typeof DeviceCodec>

export const DeviceGroupCodec = record(
  {
    created_at: text,
    deleted_at: nullable(text),
    description: text,
    total_members: number,
    id: text,
    name: text,
    updated_at: text,
  },
  'DeviceGroup',
)
export type DeviceGroup = TypeOf<typeof DeviceGroupCodec>

export const DeviceGroupMemberListCodec = record({ members: list(DeviceCodec) }, 'DeviceGroupMemberList')

export const GetDeviceListResponseCodec = ResponseBodyWithPagination(list(DeviceCodec))
export const GetDeviceGroupListResponseCodec = ResponseBodyWithPagination(list(DeviceGroupCodec))
