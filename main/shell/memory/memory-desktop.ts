import type { Recorder } from '../common/recorder.ts'
import type { NotificationOptions, Shell, TrayOptions } from '../shell.ts'

/** What the simulated machine offers. A test may change it at any time. */
export interface DesktopAbilities {
  hasTray: boolean
  hasNotifications: boolean
  hasProtectedStorage: boolean
}

export interface MemoryDesktop extends Pick<Shell, 'tray' | 'notify'> {
  /** Clicks the tray's icon, or the entry of its menu with this label. */
  clickTray(label?: string): void
  /** Clicks the newest notification, or the newest one with this title. */
  clickNotification(title?: string): void
}

export function makeMemoryDesktop({ note }: Recorder, abilities: DesktopAbilities): MemoryDesktop {
  const notifications: NotificationOptions[] = []
  let shownTray: TrayOptions | null = null

  function clickTray(label?: string): void {
    if (!shownTray) throw new Error('There is no tray to click')
    if (label === undefined) return shownTray.click()
    const entry = shownTray.menu.find((candidate) => candidate.label === label)
    if (!entry) throw new Error(`The tray's menu has no entry "${label}"`)
    entry.click()
  }

  function clickNotification(title?: string): void {
    const notification = notifications.findLast((shown) => title === undefined || shown.title === title)
    if (!notification) throw new Error('There is no such notification to click')
    notification.onClick?.()
  }

  return {
    async tray(options) {
      note('tray', { tooltip: options.tooltip, menu: options.menu.map((entry) => entry.label) })
      if (!abilities.hasTray) return undefined
      shownTray = options
      return () => {
        note('removeTray')
        shownTray = null
      }
    },
    notify(options) {
      const { title, body, keep } = options
      note('notify', { title, body, keep })
      if (abilities.hasNotifications) notifications.push(options)
      return abilities.hasNotifications
    },
    clickTray,
    clickNotification,
  }
}
