import { mkdir } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import type { ConnectOverCDPTransport } from 'playwright-core'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { makeDevelopmentSecrets } from '../common/development-secrets.ts'
import { type Lifetime, makeLifetime } from '../common/lifetime.ts'
import { makeMessageDesk } from '../common/message-channel.ts'
import { makeRecorder, type Recorder } from '../common/recorder.ts'
import { makeStandIns, noAnswers, type ScriptedAnswers } from '../common/stand-ins.ts'
import { isWebAddress } from '../common/web-address.ts'
import { makeWindowList } from '../common/window-list.ts'
import type { HeaderRule, Shell } from '../shell.ts'
import { type ChromiumWindow, openChromiumWindow } from './chromium-window.ts'
import { findBrowser } from './find-browser.ts'
import { openHiddenPage } from './hidden-page.ts'
import { takeInstanceLock } from './instance-lock.ts'
import { launchBrowser } from './launch.ts'
import type { DevToolsPipe } from './pipe.ts'
import { playwrightTransport } from './playwright-transport.ts'
import { makeSystemCommands } from './system-commands.ts'

export interface ChromiumShellOptions {
  /** The built page, with its index.html. */
  pageDir: string
  args?: readonly string[]
  browser?: string
  /** Without a display there is no choice. */
  headless?: boolean
  paths?: Partial<Shell['paths']>
  /** Replaces the end of the process, for a test that outlives its hub. */
  endProcess?: (status: number) => void
}

/** The hub as a plain Node process, its page in an installed browser. What has no counterpart is recorded. */
export interface ChromiumShell extends Shell, Recorder, Pick<Lifetime, 'requestQuit'> {
  readonly kind: 'chromium'
  readonly answers: ScriptedAnswers
  readonly isHeadless: boolean
  /** Resolves with the exit status once the browser is gone too. */
  readonly ended: Promise<number>
  /** The window's own close button: the hub may refuse. */
  pressClose(): void
  crashPage(): void
  /** For Playwright's `chromium.connectOverCDP`. */
  playwrightTransport(): Promise<ConnectOverCDPTransport>
  /** A PNG picture of the page. */
  takePicture(): Promise<Buffer>
}

export function chromiumShell(options: ChromiumShellOptions): ChromiumShell {
  const { pageDir, args = process.argv, endProcess = process.exit } = options
  const isHeadless = options.headless ?? !hasDisplay()
  const paths = {
    exe: process.execPath,
    app: process.cwd(),
    defaultUserData: defaultUserData(),
    ...options.paths,
  }
  const recorder = makeRecorder()
  const answers = noAnswers()
  const standIns = makeStandIns(recorder, answers)
  const system = makeSystemCommands(recorder, !isHeadless)
  const windows = makeWindowList<ChromiumWindow>()
  const desk = makeMessageDesk(() => windows.open().map((window) => window.page))
  const { assertRunning, ended, ...lifetime } = makeLifetime({ recorder, closeWindows, end })
  let userData = paths.defaultUserData
  let headerRules: readonly HeaderRule[] = []
  let releaseInstanceLock: Unsubscribe | null = null
  let lastBrowserGone = Promise.resolve()

  async function launch(background: string): Promise<DevToolsPipe> {
    // Two browsers cannot share one profile, so a new window waits until the old one has closed.
    await lastBrowserGone
    const browser = options.browser ?? findBrowser()
    if (!browser) throw new Error('No Chromium, Chrome or Edge is installed; HUB_CHROMIUM may name one')
    const profile = join(userData, 'browser')
    await mkdir(profile, { recursive: true })
    return launchBrowser({ browser, profile, isHeadless, background })
  }

  function createWindow({ show, background }: { show: boolean; background: string }): ChromiumWindow {
    assertRunning()
    const window = windows.add((id) =>
      openChromiumWindow({
        id,
        isShown: show,
        pageDir,
        userData,
        desk,
        recorder,
        launch: () => launch(background),
        rules: () => headerRules,
        openOutside,
      }),
    )
    lastBrowserGone = window.browserGone
    return window
  }

  /** The page's links open in the system's browser, and only web addresses do. */
  function openOutside(url: string): void {
    if (isWebAddress(url)) void system.openExternal(url)
  }

  async function closeWindows(): Promise<boolean> {
    for (const window of windows.open()) window.pressClose()
    if (windows.open().length > 0) return false
    await lastBrowserGone
    return true
  }

  function end(status: number): void {
    for (const window of windows.open()) window.destroy()
    releaseInstanceLock?.()
    endProcess(status)
  }

  async function takePicture(): Promise<Buffer> {
    const window = windows.current()
    // A picture asked for while the page is being replaced never comes.
    await window.firstLoad
    const { session } = await window.connection
    const { data } = await session.send('Page.captureScreenshot', { format: 'png' })
    return Buffer.from(data, 'base64')
  }

  return {
    ...recorder,
    ...standIns,
    ...system,
    ...lifetime,
    kind: 'chromium',
    args,
    paths,
    answers,
    isHeadless,
    ended: ended.then(async (status) => {
      await lastBrowserGone
      return status
    }),
    channel: desk.channel,
    ready: async () => {},
    configure: (configured) => void (userData = configured.userData ?? userData),
    async lockSingleInstance(onSecondInstance) {
      releaseInstanceLock ??= await takeInstanceLock({ userData, args, onSecondInstance })
      return releaseInstanceLock !== null
    },
    // Links arrive as the arguments of a second start.
    onOpenUrl: () => () => {},
    createWindow,
    openHiddenPage: async (url) => openHiddenPage((await windows.current().connection).pipe, url),
    async setRequestHeaders(rules) {
      headerRules = rules
      const connections = windows.open().map((window) => window.connection)
      await Promise.all(connections.map(async (connection) => (await connection).headerRules.set(rules)))
    },
    async messageBox(box) {
      console.error(`${box.title ?? 'Message'}: ${box.message}`)
      return standIns.messageBox(box)
    },
    async tray({ tooltip, menu }) {
      recorder.note('tray', { tooltip, menu: menu.map((entry) => entry.label) })
      return undefined
    },
    secrets: makeDevelopmentSecrets(() => userData),

    pressClose: () => windows.current().pressClose(),
    crashPage: () => windows.current().crash(),
    playwrightTransport: async () => playwrightTransport((await windows.current().connection).pipe),
    takePicture,
  }
}

function hasDisplay(): boolean {
  return process.platform !== 'linux' || !!(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
}

function defaultUserData(): string {
  return join(process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config'), 'hub-development')
}
