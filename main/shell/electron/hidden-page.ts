import { BrowserWindow, session } from 'electron'
import type { HiddenPage } from '../shell.ts'
import { refuseDownloads, refusePermissions } from './permissions.ts'

/** A session that is kept in memory only, separate from the hub's own session and its header rules. */
const PARTITION = 'outside'

export async function openHiddenWindow(url: string): Promise<HiddenPage> {
  const outside = session.fromPartition(PARTITION)
  refusePermissions(outside)
  refuseDownloads(outside)
  const window = new BrowserWindow({
    show: false,
    webPreferences: { sandbox: true, contextIsolation: true, session: outside, backgroundThrottling: false },
  })
  window.webContents.setWindowOpenHandler(() => ({ action: 'deny' }))
  window.webContents.setAudioMuted(true)
  const close = () => {
    if (!window.isDestroyed()) window.destroy()
  }
  try {
    await window.loadURL(url)
  } catch (error) {
    close()
    throw error
  }
  return { evaluate: (script) => window.webContents.executeJavaScript(script), close }
}
