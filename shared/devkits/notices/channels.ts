import { channelTable, endpoint, named, publication } from '../../bridge/channels.ts'
import { dictionary, list, nothing, number, record, text } from '../../core/codec.ts'
import { NewNoticeCodec, NotificationConsoleCodec } from './records.ts'

export const channels = channelTable(
  { root: '/module/notification-console', messages: 'events' },
  {
    addNotification: endpoint(record({ notification: NewNoticeCodec })),
    /** By their ids, in the order in which they were added. */
    listNotification: endpoint(nothing, dictionary(NotificationConsoleCodec)),
    markAsRead: endpoint(record({ notificationId: text })),
    /** For a panel that shows hundreds at once. */
    markAllAsRead: endpoint(record({ notificationIds: list(text) })),
    countUnreadNotifications: endpoint(nothing, number),
    onAdd: named('addNotification', publication(NotificationConsoleCodec)),
    onMarkAsRead: named('markAsRead', publication(NotificationConsoleCodec)),
  },
)
