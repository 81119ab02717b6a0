import { channelTable, endpoint } from '../bridge/channels.ts'
import { boolean, optional, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'

export const NotificationRequestCodec = record(
  {
    title: text,
    body: optional(text),
    /** "never" keeps the notification until the member dismisses it. */
    timeoutType: optional(text),
    /** The path of an image. Without one, the notification shows the hub's icon. */
    icon: optional(text),
    isOpenWindowOnNotificationClicked: optional(boolean),
  },
  'NotificationRequest',
)
export type NotificationRequest = TypeOf<typeof NotificationRequestCodec>

export const DesktopNotificationChannels = channelTable('/module/DesktopNotification', {
  showNotification: endpoint(NotificationRequestCodec),
})
