/** The records in the notification panel. The panel recognises each kind by its codec. */
import {
  anything,
  boolean,
  list,
  literal,
  nameOf,
  number,
  oneOf,
  optional,
  record,
  text,
  union,
} from '../../core/codec.ts'
import type { TypeOf } from '../../core/codec.ts'
import { Enum } from '../../core/enum.ts'
import { ChannelDetailCodec } from '../../api/channels/records.ts'
import { DevkitDeviceType } from '../../frame/devkit-target.ts'
import { PS5InstallerDeviceCodec } from '../ps5/deploys.ts'

export const NotificationConsoletype = Enum('deployment_completed')

/** A notification about a finished deployment. */
const newNoticeFields = {
  trackId: text,
  type: nameOf(NotificationConsoletype),
  /** The devkit, or all devkits of the group. */
  payload: list(PS5InstallerDeviceCodec),
  devkitDevice: record({ type: nameOf(DevkitDeviceType), id: text }),
}
export const NewNoticeCodec = record(newNoticeFields)
export type NewNotice = TypeOf<typeof NewNoticeCodec>

export const NotificationConsoleCodec = record({
  ...newNoticeFields,
  id: text,
  timestamp: number,
  isRead: boolean,
})
export type NotificationConsole = TypeOf<typeof NotificationConsoleCodec>

export const InitiateMaximumScheduleManagementType = 'initiateMaximumScheduleManagement'

/** The cache of the smart builds is being purged, or the purge is waiting to start. */
export const MaximumSchedulePurgeNotificationCodec = record({
  type: literal(InitiateMaximumScheduleManagementType),
  timestamp: number,
  status: oneOf('queue', 'running'),
  id: text,
})
export type MaximumSchedulePurgeNotification = TypeOf<typeof MaximumSchedulePurgeNotificationCodec>

/** An event in a channel. */
export const BasicActivityNotificationCodec = record({
  id: text,
  channelType: oneOf('distribution', 'playtest'),
  event: text,
  timestamp: number,
  isPrivate: boolean,
  /** A string, or anything else that the page can render. */
  message: anything,
})

export const ActivityNotificationCodec = list(
  union(NotificationConsoleCodec, BasicActivityNotificationCodec, MaximumSchedulePurgeNotificationCodec),
)

export const InvitationNotificationCodec = list(
  record({
    id: text,
    event: text,
    channelId: text,
    channel: optional(ChannelDetailCodec),
    timestamp: number,
    isRead: boolean,
  }),
)
