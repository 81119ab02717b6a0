import { app, ipcMain, session } from 'electron'
import { makeMessageDesk } from '../common/message-channel.ts'
import type { HeaderRule, Shell } from '../shell.ts'
import { configure } from './configure.ts'
import { makeDesktop } from './desktop.ts'
import { openElectronWindow } from './electron-window.ts'
import { applyHeaderRules } from './header-rules.ts'
import { openHiddenWindow } from './hidden-page.ts'
import { makeElectronLifetime } from './lifetime.ts'
import { setApplicationMenu } from './menu.ts'
import { listenToPages, makePageRegistry } from './page-registry.ts'
import { servePageScheme } from './page-scheme.ts'
import { limitPermissions, refuseDownloads } from './permissions.ts'
import { startElectronScript } from './start-script.ts'
import { systemSecrets } from './system-secrets.ts'

export interface ElectronShellOptions {
  /** The hub's own folder, with "libs" and "images". */
  appDir: string
  /** The built page, with its index.html. */
  pageDir: string
  /** The compiled preload script: one CommonJS file. */
  preload: string
  /** The compiled script runner: one CommonJS file. */
  scriptRunner: string
}

/** Only Windows and macOS have login items. */
const hasLoginItems = process.platform === 'win32' || process.platform === 'darwin'

/** Must be imported and called before Electron is ready: at the top of the entry, before any `await`. */
export function electronShell({ appDir, pageDir, preload, scriptRunner }: ElectronShellOptions): Shell {
  const registry = makePageRegistry()
  const desk = makeMessageDesk(registry.pages)
  let headerRules: readonly HeaderRule[] = []

  setApplicationMenu()
  listenToPages(ipcMain, registry, desk)
  const prepared = app.whenReady().then(() => {
    const { defaultSession } = session
    servePageScheme(defaultSession, pageDir)
    limitPermissions(defaultSession)
    refuseDownloads(defaultSession)
    applyHeaderRules(defaultSession, () => headerRules)
  })

  return {
    ...makeElectronLifetime(),
    ...makeDesktop(registry),
    kind: 'electron',
    isPackaged: app.isPackaged,
    args: process.argv,
    paths: {
      exe: process.execPath,
      app: appDir,
      defaultUserData: app.getPath('userData'),
      personal: findPersonalFolders(),
    },
    ready: () => prepared,
    configure,
    channel: desk.channel,
    createWindow: ({ show, background }) =>
      openElectronWindow({ registry, preload, isShown: show, background }),
    openHiddenPage: openHiddenWindow,
    async setRequestHeaders(rules) {
      headerRules = rules
    },
    startScript: (source, args) => startElectronScript(scriptRunner, source, args),
    secrets: systemSecrets,
    loginItem: {
      set(isOn, exe, args) {
        if (hasLoginItems) app.setLoginItemSettings({ openAtLogin: isOn, path: exe, args })
      },
      get: (exe, args) => hasLoginItems && app.getLoginItemSettings({ path: exe, args }).openAtLogin,
      hasStartedHub: () => process.platform === 'darwin' && app.getLoginItemSettings().wasOpenedAtLogin,
    },
    urlScheme: {
      register(scheme, command) {
        const [exe, ...args] = command ?? []
        if (exe) app.setAsDefaultProtocolClient(scheme, exe, args)
        else app.setAsDefaultProtocolClient(scheme)
      },
      unregister: (scheme) => void app.removeAsDefaultProtocolClient(scheme),
    },
  }
}

const PERSONAL = ['desktop', 'documents', 'downloads', 'music', 'pictures', 'videos'] as const

function findPersonalFolders(): string[] {
  return PERSONAL.flatMap((name) => {
    try {
      return app.getPath(name)
    } catch {
      // This user has no such folder.
      return []
    }
  })
}
