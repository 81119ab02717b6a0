import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { LoadMacUpdater, MacUpdater } from './mac-updater.ts'

/** Loads the library only when it is needed, because it works only inside Electron. */
export const loadElectronMacUpdater: LoadMacUpdater = async (url) => {
  const { autoUpdater, CancellationToken } = await import('electron-updater')
  autoUpdater.setFeedURL({ provider: 'generic', url, useMultipleRangeRequest: false })
  autoUpdater.autoDownload = false
  // The member decides when an update is installed.
  autoUpdater.autoInstallOnAppQuit = false

  const events: MacUpdater['events'] = new BaseAppEvent()
  autoUpdater.on('update-available', (info) => events.emit('available', info))
  autoUpdater.on('update-not-available', () => events.emit('notAvailable', null))
  autoUpdater.on('download-progress', (progress) => events.emit('progress', progress))
  autoUpdater.on('update-downloaded', (info) => events.emit('downloaded', info))
  autoUpdater.on('error', (error) => events.emit('error', error))

  return {
    events,
    check: async () => (await autoUpdater.checkForUpdates())?.updateInfo ?? null,
    async download(signal) {
      const token = new CancellationToken()
      signal.addEventListener('abort', () => token.cancel(), { once: true })
      await autoUpdater.downloadUpdate(token)
    },
    quitAndInstall: () => autoUpdater.quitAndInstall(),
  }
}
