import type { App, AutoUpdater, BrowserWindow, PowerMonitor } from 'electron'
import type { QuitRequests } from '../common/quit-requests.ts'

interface QuitSources {
  app: App
  autoUpdater: AutoUpdater
  powerMonitor: PowerMonitor
}

/** Electron announces a quit in four ways, depending on who began it and on which system. */
export function hearQuits({ app, autoUpdater, powerMonitor }: QuitSources, ask: QuitRequests['ask']): void {
  const endWithSystem = () => {
    if (ask('system') === 'end') app.quit()
  }

  // The menu, the dock and the hub's own `app.quit()`. It comes before any window closes.
  app.on('before-quit', (event) => {
    if (ask('member') === 'wait') event.preventDefault()
  })
  // The updater of macOS closes the windows right after this, and "before-quit" comes only after them.
  autoUpdater.on('before-quit-for-update', () => void ask('update'))
  // Windows ends a session without "before-quit". It waits for a hub that prevents "query-session-end" until its process
  // has ended. After "session-end", which comes alone when Windows is in a hurry, Electron ends the hub at once.
  app.on('browser-window-created', (_event, window: BrowserWindow) => {
    window.on('query-session-end', (event) => {
      if (ask('system') === 'wait') event.preventDefault()
    })
    window.on('session-end', endWithSystem)
  })
  // macOS and Linux wait for the hub if it asks them to.
  void app.whenReady().then(() => {
    powerMonitor.on('shutdown', (event?: Electron.Event) => {
      event?.preventDefault()
      endWithSystem()
    })
  })
}
