/** Shows desktop notifications, which members see while the window is hidden or behind others. */
import { DesktopNotificationChannels } from '../../../shared/frame/desktop-notifications.ts'
import type { NotificationRequest } from '../../../shared/frame/desktop-notifications.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import type { Shell } from '../../shell/shell.ts'
import { service } from '../hub.ts'
import type { Feature } from '../hub.ts'
import { partLog } from '../logs/logs.ts'
import { uiWrapper } from '../window/window.ts'

const log = partLog('DesktopNotification')

export interface DesktopNotification {
  /** Does nothing on a system without notifications. */
  showDesktopNotification(request: NotificationRequest): void
}

export const desktopNotification = service<DesktopNotification>('desktop notifications')

interface NotificationOptions {
  notify: Shell['notify']
  /** Called at the click, since the window may have been replaced by then. */
  openWindow(): void
}

function makeDesktopNotification({ notify, openWindow }: NotificationOptions): DesktopNotification {
  return {
    showDesktopNotification({ title, body, icon, timeoutType, isOpenWindowOnNotificationClicked }) {
      notify({
        title,
        body,
        icon,
        keep: timeoutType === 'never',
        onClick: isOpenWindowOnNotificationClicked ? openWindow : undefined,
      })
    },
  }
}

/** Replies to the page before the notification is on screen. */
export function makeDesktopNotificationMainIpc(
  bridge: MainBridge,
  options: NotificationOptions,
): DesktopNotification {
  const notifications = makeDesktopNotification(options)
  bridge.bindEndpoints(DesktopNotificationChannels, {
    showNotification(request) {
      try {
        notifications.showDesktopNotification(request)
      } catch (error) {
        log.error('show', { error })
      }
      return null
    },
  })
  return notifications
}

export const desktopNotificationsFeature: Feature = {
  name: 'desktop notifications',
  channels: [DesktopNotificationChannels],
  start(hub) {
    const { bridge, provide, shell } = hub
    const ui = hub.use(uiWrapper)
    const openWindow = () => {
      if (ui.window) ui.showWindow()
    }
    provide(desktopNotification, makeDesktopNotificationMainIpc(bridge, { notify: shell.notify, openWindow }))
  },
}
