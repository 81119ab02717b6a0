import { app, dialog, Menu, nativeImage, type NativeImage, Notification, shell, Tray } from 'electron'
import type { NotificationOptions, Shell } from '../shell.ts'
import type { PageRegistry } from './page-registry.ts'

type Desktop = Pick<
  Shell,
  'openExternal' | 'showInFolder' | 'messageBox' | 'openDialog' | 'saveDialog' | 'notify' | 'tray'
>

export function makeDesktop({ windowOf }: PageRegistry): Desktop {
  return {
    openExternal: (url) => shell.openExternal(url),
    showInFolder: (path) => shell.showItemInFolder(path),
    async messageBox(options) {
      await app.whenReady()
      return (await dialog.showMessageBox(options)).response
    },
    async openDialog(over, options) {
      const window = windowOf(over)
      if (!window) return undefined
      const { canceled, filePaths } = await dialog.showOpenDialog(window, options)
      return canceled ? undefined : filePaths
    },
    async saveDialog(over, options) {
      const window = windowOf(over)
      if (!window) return undefined
      const { canceled, filePath } = await dialog.showSaveDialog(window, options)
      return canceled ? undefined : filePath
    },
    notify(options) {
      if (!Notification.isSupported()) return false
      void showNotification(options)
      return true
    },
    async tray({ tooltip, macTemplate, menu, click }) {
      const tray = new Tray(await trayIcon(macTemplate))
      tray.setToolTip(tooltip)
      tray.setContextMenu(Menu.buildFromTemplate(menu))
      tray.on('click', click)
      return () => tray.destroy()
    },
  }
}

/** Holds a reference to each notification. Without one it may be garbage-collected, and clicks on it do nothing. */
const shownNotifications = new Set<Notification>()

async function showNotification(options: NotificationOptions): Promise<void> {
  const { title, body, keep, onClick } = options
  const icon = options.icon ?? (await iconOfHub())
  const notification = new Notification({ title, body, icon, timeoutType: keep ? 'never' : 'default' })
  shownNotifications.add(notification)
  notification.on('close', ({ reason }) => {
    // Windows then moves the notification to its notification centre, where the member can still click it.
    if (reason !== 'timedOut') shownNotifications.delete(notification)
  })
  notification.on('click', () => {
    shownNotifications.delete(notification)
    onClick?.()
  })
  notification.show()
}

async function trayIcon(macTemplate: string): Promise<NativeImage> {
  if (process.platform !== 'darwin') return (await iconOfHub()) ?? nativeImage.createEmpty()
  const icon = nativeImage.createFromPath(macTemplate).resize({ width: 16 })
  icon.setTemplateImage(true)
  return icon
}

async function iconOfHub(): Promise<NativeImage | undefined> {
  try {
    // macOS has no large file icons.
    const size = process.platform === 'darwin' ? 'normal' : 'large'
    return await app.getFileIcon(process.execPath, { size })
  } catch {
    return undefined
  }
}
