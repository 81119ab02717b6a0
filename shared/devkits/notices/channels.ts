import { channelTable, endpoint, named, publication } from '../../bridge/channels.ts'
import { dictionary, list, nothing, number, record, text } from '../../core/codec.ts'
import { NewNoticeCodec, NotificationConsoleCodec } from './records.ts'

export const channels = channelTable(
  { root: '/module/notification-console', messages: 'events' },
  {
    addNotification: endpoint(record({ notification: NewNoticeCodec })),
    /** Notifications by id, in the order in which they were added. */
    listNotification: endpoint(nothing, dictionary(NotificationConsoleCodec)),
    markAsRead: endpoint(record({ notificationId: text })),
    /** One call for many notifications, because the panel may show hundreds. */
    markAllAsRead: endpoint(record({ notificationIds: list(text) })),
    countUnreadNotifications: endpoint(nothing, number),
    onAdd: named('addNotification', publication(NotificationConsoleCodec)),
    onMarkAsRead: named('markAsRead', publication(NotificationConsoleCodec)),
  },
)
