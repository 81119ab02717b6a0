import { app, Menu } from 'electron'

/**
 * Electron's own menu reloads the page and opens the developer tools. Only macOS needs one, as its keys for copying
 * and quitting work through the menu.
 */
export function setApplicationMenu(): void {
  if (process.platform !== 'darwin') return Menu.setApplicationMenu(null)
  const hub = { label: app.getName(), submenu: [{ role: 'hide' as const }, { role: 'quit' as const }] }
  Menu.setApplicationMenu(Menu.buildFromTemplate([hub, { role: 'editMenu' }]))
}
