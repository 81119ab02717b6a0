/** The devkit or group of devkits that a member has chosen as the default for a track. */
import { dictionary, list, literal, optional, record, text, union } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'

export const DevkitDeviceType = Enum('device', 'group')

const DeviceCodec = record({ ipAddress: text, id: text, name: text })

export const DefaultDevkitDeviceCodec = record({
  devkitDevice: union(
    record({
      type: literal('group'),
      deviceGroup: record({ id: text, name: text, devices: list(DeviceCodec) }),
    }),
    record({ type: literal('device'), device: DeviceCodec }),
  ),
})
export type DefaultDevkitDevice = TypeOf<typeof DefaultDevkitDeviceCodec>

export const TrackDefaultDevkitDeviceByTrackIdCodec = dictionary(optional(DefaultDevkitDeviceCodec))
export const TrackDefaultDevkitDeviceByUserIdCodec = dictionary(TrackDefaultDevkitDeviceByTrackIdCodec)
