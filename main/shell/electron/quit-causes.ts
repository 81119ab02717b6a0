import type { App, AutoUpdater, BrowserWindow, PowerMonitor } from 'electron'
import type { QuitRequests } from '../common/quit-requests.ts'

interface QuitSources {
  app: App
  autoUpdater: AutoUpdater
  powerMonitor: PowerMonitor
}

/** Electron announces a quit in four ways, depending on the cause and the system. */
export function hearQuits({ app, autoUpdater, powerMonitor }: QuitSources, ask: QuitRequests['ask']): void {
  const endWithSystem = () => {
    if (ask('system') === 'end') app.quit()
  }

  // Emitted before any window closes: for the menu, the dock and the hub's own `app.quit()`.
  app.on('before-quit', (event) => {
    if (ask('member') === 'wait') event.preventDefault()
  })
  // The updater of macOS closes the windows right after this event. "before-quit" follows only after that.
  autoUpdater.on('before-quit-for-update', () => void ask('update'))
  // Windows ends a session without "before-quit". If the hub prevents "query-session-end", Windows waits until the
  // hub's process has ended. A hurried Windows sends only "session-end", after which Electron ends the hub at once.
  app.on('browser-window-created', (_event, window: BrowserWindow) => {
    window.on('query-session-end', (event) => {
      if (ask('system') === 'wait') event.preventDefault()
    })
    window.on('session-end', endWithSystem)
  })
  // macOS and Linux wait for the hub if it prevents the event.
  void app.whenReady().then(() => {
    powerMonitor.on('shutdown', (event?: Electron.Event) => {
      event?.preventDefault()
      endWithSystem()
    })
  })
}
