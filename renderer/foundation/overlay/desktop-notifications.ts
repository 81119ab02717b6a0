/** Desktop notifications about builds. Callers do not wait for them, and failures are only logged. */
import { reportTo } from '../logging/page-logger.ts'
import { desktopNotificationProxy } from '../proxies/proxies.ts'

const notification =
  (title: string, describe: (name: string) => string) =>
  (name?: string | null): void => {
    const request = { title, body: describe(name || 'The game') }
    desktopNotificationProxy.showNotification(request).catch(reportTo('[notifications] / show'))
  }

const downloading = (name: string) => `Downloading ${name}`

export const notifyStartDownload = notification('Starting to download your game', downloading)
export const notifyStartDownloadLKG: (name: string) => void = notification(
  'Starting to download your LKG',
  downloading,
)
export const notifyStartUpdate = notification('Starting to updating your game', downloading)
export const notifyInstallFinish = notification(
  'Successfully Installed Your Game',
  (name) => `${name} has been successfully installed and ready to be played`,
)
export const notifyUpdateFinish = notification(
  'Successfully Updated Your Game',
  (name) => `${name} has been successfully updated and ready to be played`,
)
export const notifyUninstallFinish = notification(
  'Successfully Uninstalled Your Game',
  (name) => `${name} has been uninstalled`,
)
export const notifyFailedSendTelemetry = notification(
  'Failed send telemetry.',
  (name) => `Cannot send ${name} telemetry data.`,
)
