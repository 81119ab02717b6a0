import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import { BaseAppEvent, type Unsubscribe } from '../../../shared/core/events.ts'
import { makeDevelopmentSecrets } from '../common/development-secrets.ts'
import { type Lifetime, makeLifetime } from '../common/lifetime.ts'
import { makeMessageDesk } from '../common/message-channel.ts'
import { makeRecorder, type Recorder } from '../common/recorder.ts'
import { makeStandIns, noAnswers, type ScriptedAnswers } from '../common/stand-ins.ts'
import { startNodeScript } from '../common/start-script.ts'
import { makeWindowList } from '../common/window-list.ts'
import type { HiddenPage, Shell } from '../shell.ts'
import { takeInstanceLockInProcess } from './instance-lock.ts'
import { type DesktopAbilities, makeMemoryDesktop, type MemoryDesktop } from './memory-desktop.ts'
import { makeMemoryWindow, type MemoryWindow } from './memory-window.ts'

export interface MemoryShellOptions {
  /** The system's default folder. The hub may choose another one with `configure`. */
  userData: string
  args?: readonly string[]
  paths?: Partial<Pick<Shell['paths'], 'exe' | 'app'>>
}

/** Returns what an outside page answers to a script. */
type OutsidePage = (url: string, script: string) => unknown

/** A shell without a screen: the test plays the page, the user and the system. */
export interface MemoryShell
  extends
    Shell,
    Recorder,
    Pick<MemoryDesktop, 'clickTray' | 'clickNotification'>,
    Pick<Lifetime, 'requestQuit'> {
  readonly kind: 'memory'
  readonly answers: ScriptedAnswers
  readonly abilities: DesktopAbilities
  /** Resolves with the exit status once the hub has quit or exited. */
  readonly ended: Promise<number>

  /** Returns the `window.hubShell` of the loaded page. Throws while no page is loaded. */
  connectPage(): PageShell
  /** Runs the script in every page that loads from now on, before the window's "loaded" event. */
  runInEveryPage(script: (hubShell: PageShell) => void): Unsubscribe
  /** Reloads the page as the user does, and returns the new page's `window.hubShell`. */
  reloadPage(): Promise<PageShell>
  crashPage(): void
  /** Presses the window's own close button. The hub may keep the window open. */
  pressClose(): void
  /** Hands a link to the running hub, as the system does. */
  openUrl(url: string): void
  /** Answers the scripts that run in outside pages. Without it, every outside page fails to load. */
  scriptOutsidePages(answer: OutsidePage): void
}

export function memoryShell({ userData, args = ['hub'], paths }: MemoryShellOptions): MemoryShell {
  const recorder = makeRecorder()
  const { note } = recorder
  const answers = noAnswers()
  const abilities = { hasTray: true, hasNotifications: true, hasProtectedStorage: true }
  const windows = makeWindowList<MemoryWindow>()
  const pageScripts = new Set<(hubShell: PageShell) => void>()
  const events = new BaseAppEvent<{ openUrl: string }>()
  const standIns = makeStandIns(recorder, answers)
  const desk = makeMessageDesk(() => windows.open().map((window) => window.page))
  const secrets = makeDevelopmentSecrets(() => userDataFolder)
  let userDataFolder = userData
  let releaseInstanceLock: Unsubscribe | null = null
  let outsidePage: OutsidePage | null = null

  const { ended, assertRunning, ...lifetime } = makeLifetime({ recorder, closeWindows, end })

  async function closeWindows(): Promise<boolean> {
    for (const window of windows.open()) window.pressClose()
    return windows.open().length === 0
  }

  /** Like the end of a real process, closes the pages and releases the lock. */
  function end(): void {
    for (const window of windows.open()) window.memoryPage.end()
    releaseInstanceLock?.()
  }

  function runScripts(hubShell: PageShell): void {
    pageScripts.forEach((script) => script(hubShell))
  }

  function connectPage(): PageShell {
    const hubShell = windows.current().memoryPage.connect()
    if (!hubShell) throw new Error('The window has not loaded its page')
    return hubShell
  }

  function assertProtectedStorage(): void {
    if (!abilities.hasProtectedStorage) throw new Error('The system has no protected storage')
  }

  async function openHiddenPage(url: string): Promise<HiddenPage> {
    note('openHiddenPage', url)
    const answer = outsidePage
    if (!answer) throw new Error(`${url} did not load`)
    return {
      evaluate: async (script) => answer(url, script),
      close: () => note('closeHiddenPage', url),
    }
  }

  return {
    ...recorder,
    ...standIns,
    ...lifetime,
    ...makeMemoryDesktop(recorder, abilities),
    kind: 'memory',
    isPackaged: false,
    args,
    paths: { exe: '/opt/hub/hub', app: '/opt/hub/app', defaultUserData: userData, personal: [], ...paths },
    answers,
    abilities,
    ended,
    channel: desk.channel,

    ready: async () => {},
    configure(options) {
      note('configure', options)
      userDataFolder = options.userData ?? userDataFolder
    },
    async lockSingleInstance(onSecondInstance) {
      releaseInstanceLock ??= takeInstanceLockInProcess(userDataFolder, args, onSecondInstance)
      return releaseInstanceLock !== null
    },
    onOpenUrl: (listener) => events.subscribe('openUrl', listener),
    createWindow({ show, background }) {
      assertRunning()
      note('createWindow', { show, background })
      return windows.add((id) => makeMemoryWindow({ id, isShown: show, desk, recorder, runScripts }))
    },
    openHiddenPage,
    setRequestHeaders: async (rules) => note('requestHeaders', rules),
    startScript: startNodeScript,
    openExternal: async (url) => note('openExternal', url),
    showInFolder: (path) => note('showInFolder', path),
    async messageBox(options) {
      assertRunning()
      return standIns.messageBox(options)
    },
    secrets: {
      async protect(plain) {
        assertProtectedStorage()
        return secrets.protect(plain)
      },
      async unprotect(sealed) {
        assertProtectedStorage()
        return secrets.unprotect(sealed)
      },
    },

    connectPage,
    runInEveryPage(script) {
      pageScripts.add(script)
      return () => void pageScripts.delete(script)
    },
    async reloadPage() {
      await windows.current().load()
      return connectPage()
    },
    crashPage: () => windows.current().crash(),
    pressClose: () => windows.current().pressClose(),
    openUrl: (url) => void events.emit('openUrl', url),
    scriptOutsidePages: (answer) => void (outsidePage = answer),
  }
}
