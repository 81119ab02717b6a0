import { homedir } from 'node:os'
import { join } from 'node:path'
import type { ConnectOverCDPTransport } from 'playwright-core'
import { BaseAppEvent, type Unsubscribe } from '../../../shared/core/events.ts'
import { makeDevelopmentSecrets } from '../common/development-secrets.ts'
import { type Lifetime, makeLifetime } from '../common/lifetime.ts'
import { makeMessageDesk } from '../common/message-channel.ts'
import { makeRecorder, type Recorder } from '../common/recorder.ts'
import { makeStandIns, noAnswers, type ScriptedAnswers } from '../common/stand-ins.ts'
import { isOutsideAddress } from '../common/outside-address.ts'
import { startNodeScript } from '../common/start-script.ts'
import { makeWindowList } from '../common/window-list.ts'
import type { Shell } from '../shell.ts'
import { type BrowserWindows, makeBrowserWindows } from './browser-windows.ts'
import type { ChromiumWindow } from './chromium-window.ts'
import { takeInstanceLock } from './instance-lock.ts'
import { playwrightTransport } from './playwright-transport.ts'
import { openReturningPage, schemeOfReturn } from './returning-page.ts'
import { makeSystemCommands } from './system-commands.ts'

export interface ChromiumShellOptions {
  /** The built page, with its index.html. */
  pageDir: string
  args?: readonly string[]
  browser?: string
  /** True by default where there is no display. */
  headless?: boolean
  paths?: Partial<Shell['paths']>
  /** Called in place of `process.exit`, for a test that goes on after its hub has ended. */
  endProcess?: (status: number) => void
}

/**
 * Runs the hub as a plain Node process, with its page in an installed browser. Calls that need a real desktop are only
 * recorded.
 */
export interface ChromiumShell
  extends Shell, Recorder, Pick<Lifetime, 'requestQuit'>, Pick<BrowserWindows, 'takePicture'> {
  readonly kind: 'chromium'
  readonly answers: ScriptedAnswers
  readonly isHeadless: boolean
  /** Resolves with the exit status once the browser has ended, too. */
  readonly ended: Promise<number>
  /** Presses the window's own close button. The hub may keep the window open. */
  pressClose(): void
  crashPage(): void
  /** For Playwright's `chromium.connectOverCDP`. */
  playwrightTransport(): Promise<ConnectOverCDPTransport>
}

export function chromiumShell(options: ChromiumShellOptions): ChromiumShell {
  const { args = process.argv, endProcess = process.exit } = options
  const isHeadless = options.headless ?? !hasDisplay()
  const paths = { ...usualPaths(), ...options.paths }
  const recorder = makeRecorder()
  const answers = noAnswers()
  const standIns = makeStandIns(recorder, answers)
  const system = makeSystemCommands(recorder, !isHeadless)
  const windows = makeWindowList<ChromiumWindow>()
  const desk = makeMessageDesk(() => windows.open().map((window) => window.page))
  const { browserGone, closeAll, createWindow, ...browsers } = makeBrowserWindows({
    ...options,
    windows,
    isHeadless,
    userData: () => userData,
    desk,
    recorder,
    openOutside(url) {
      if (isOutsideAddress(url)) openExternal(url).catch(console.error)
    },
  })
  const { assertRunning, ended, ...lifetime } = makeLifetime({ recorder, closeWindows: closeAll, end })
  const links = new BaseAppEvent<{ link: string }>()
  let userData = paths.defaultUserData
  let releaseInstanceLock: Unsubscribe | null = null

  async function openExternal(url: string): Promise<void> {
    const registered = recorder.recorded('registerUrlScheme') as { scheme: string }[]
    const scheme = schemeOfReturn(
      url,
      registered.map((entry) => entry.scheme),
    )
    if (!scheme) return system.openExternal(url)
    recorder.note('openExternal', url)
    const { pipe } = await windows.current().connection
    await openReturningPage(pipe, { url, scheme, onLink: (link) => void links.emit('link', link) })
  }

  function end(status: number): void {
    for (const window of windows.open()) window.destroy()
    releaseInstanceLock?.()
    endProcess(status)
  }

  return {
    ...recorder,
    ...standIns,
    ...system,
    ...lifetime,
    ...browsers,
    kind: 'chromium',
    isPackaged: false,
    args,
    paths,
    answers,
    isHeadless,
    ended: ended.then(async (status) => {
      await browserGone()
      return status
    }),
    channel: desk.channel,
    ready: async () => {},
    configure: (configured) => void (userData = configured.userData ?? userData),
    async lockSingleInstance(onSecondInstance) {
      releaseInstanceLock ??= await takeInstanceLock({ userData, args, onSecondInstance })
      return releaseInstanceLock !== null
    },
    startScript: startNodeScript,
    openExternal,
    onOpenUrl: (listener) => links.subscribe('link', listener),
    createWindow(look) {
      assertRunning()
      return createWindow(look)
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
  }
}

function hasDisplay(): boolean {
  return process.platform !== 'linux' || !!(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)
}

const usualPaths = (): Shell['paths'] => ({
  exe: process.execPath,
  app: process.cwd(),
  defaultUserData: join(process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config'), 'hub-development'),
  personal: [],
})
