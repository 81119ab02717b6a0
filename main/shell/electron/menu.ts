import { app, Menu } from 'electron'

/**
 * Replaces Electron's default menu, which can reload the page and open the developer tools. Only macOS needs a menu,
 * for its copy and quit shortcuts.
 */
export function setApplicationMenu(): void {
  if (process.platform !== 'darwin') return Menu.setApplicationMenu(null)
  const hub = { label: app.getName(), submenu: [{ role: 'hide' as const }, { role: 'quit' as const }] }
  Menu.setApplicationMenu(Menu.buildFromTemplate([hub, { role: 'editMenu' }]))
}
