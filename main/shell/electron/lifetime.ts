import { app, autoUpdater, powerMonitor } from 'electron'
import { makeQuitRequests } from '../common/quit-requests.ts'
import { ShellExit } from '../common/shell-exit.ts'
import type { Shell } from '../shell.ts'
import { hearQuits } from './quit-causes.ts'
import { restartArgs } from './restart-args.ts'

type Lifetime = Pick<
  Shell,
  'lockSingleInstance' | 'onOpenUrl' | 'onQuitRequest' | 'quit' | 'exit' | 'relaunch'
>

function exit(status: number): never {
  app.exit(status)
  // Electron ends the process a moment later. Until then no more code may run, and no error may open a dialog.
  process.on('uncaughtException', () => {})
  process.on('unhandledRejection', () => {})
  throw new ShellExit(status)
}

async function lockSingleInstance(onSecondInstance: (args: string[]) => void): Promise<boolean> {
  app.on('second-instance', (_event, args, _folder, sent) => onSecondInstance(sentArguments(sent) ?? args))
  // macOS does not start a second process but activates the running one.
  void app.whenReady().then(() => app.on('activate', () => onSecondInstance([])))
  return app.requestSingleInstanceLock({ args: process.argv })
}

/**
 * Returns the arguments exactly as the second instance sent them. The system's own copy may be reordered and have
 * extra switches.
 */
function sentArguments(sent: unknown): string[] | null {
  const args = typeof sent === 'object' && sent !== null && 'args' in sent ? sent.args : null
  return Array.isArray(args) && args.every((arg) => typeof arg === 'string') ? args : null
}

export function makeElectronLifetime(): Lifetime {
  // Without a listener, Electron quits when its last window closes. The hub keeps running in the tray and while it
  // replaces its window.
  app.on('window-all-closed', () => {})
  const { ask, onQuitRequest } = makeQuitRequests()
  hearQuits({ app, autoUpdater, powerMonitor }, ask)

  return {
    lockSingleInstance,
    onOpenUrl(listener) {
      const hear = (event: Electron.Event, url: string) => {
        event.preventDefault()
        listener(url)
      }
      app.on('open-url', hear)
      return () => void app.off('open-url', hear)
    },
    onQuitRequest,
    quit: () => app.quit(),
    exit,
    relaunch(args = restartArgs(process.argv)) {
      app.relaunch({ args: [...args] })
      exit(0)
    },
  }
}
