/** The notices about deploys that have ended. They belong to one member and are lost at a restart. */
import { randomUUID } from 'node:crypto'

import type { Clock } from '../../../shared/core/clock.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { channels } from '../../../shared/devkits/notices/channels.ts'
import type { NewNotice, NotificationConsole } from '../../../shared/devkits/notices/records.ts'
import { service } from '../../frame/hub.ts'
import type { Feature } from '../../frame/hub.ts'
import { sessionManager, whenSomebodyElseComes } from '../../frame/session/session.ts'

interface NoticeEvents {
  add: NotificationConsole
  markAsRead: NotificationConsole
}

export interface NotificationConsoleStore {
  readonly events: BaseAppEvent<NoticeEvents>
  addNotification(notice: NewNotice): void
  /** By id, in the order in which the notices were added. */
  listNotifications(): Record<string, NotificationConsole>
  markAsRead(id: string): void
  countUnreadNotifications(): number
  forgetAll(): void
}

export const notificationConsole = service<NotificationConsoleStore>('notification console')

export function makeNotificationConsole(clock: Clock): NotificationConsoleStore {
  const events: NotificationConsoleStore['events'] = new BaseAppEvent()
  const notices = new Map<string, NotificationConsole>()
  const keep = (notice: NotificationConsole) => {
    notices.set(notice.id, notice)
    return notice
  }
  return {
    events,
    addNotification(notice) {
      const added = { ...notice, id: randomUUID(), timestamp: clock.now(), isRead: false }
      events.emit('add', keep(added))
    },
    listNotifications: () => Object.fromEntries(notices),
    markAsRead(id) {
      const notice = notices.get(id)
      if (notice) events.emit('markAsRead', keep({ ...notice, isRead: true }))
    },
    countUnreadNotifications: () => [...notices.values()].filter(({ isRead }) => !isRead).length,
    forgetAll: () => notices.clear(),
  }
}

export const notificationConsoleFeature: Feature = {
  name: 'Notification console',
  channels: [channels],
  start(hub) {
    const { bridge, machine } = hub
    const notices = hub.provide(notificationConsole, makeNotificationConsole(machine.clock))
    bridge.bindEndpoints(channels, {
      addNotification: ({ notification }) => notices.addNotification(notification),
      listNotification: notices.listNotifications,
      markAsRead: ({ notificationId }) => notices.markAsRead(notificationId),
      markAllAsRead: ({ notificationIds }) => notificationIds.forEach(notices.markAsRead),
      countUnreadNotifications: notices.countUnreadNotifications,
    })
    // Notices name builds and devkits of channels that another member may not see.
    whenSomebodyElseComes(hub.use(sessionManager), notices.forgetAll)
    notices.events.subscribe('add', bridge.makePublisher(channels.onAdd).sendToAll)
    notices.events.subscribe('markAsRead', bridge.makePublisher(channels.onMarkAsRead).sendToAll)
  },
}
