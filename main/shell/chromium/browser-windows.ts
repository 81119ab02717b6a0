import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import type { MessageDesk } from '../common/message-channel.ts'
import type { Recorder } from '../common/recorder.ts'
import type { WindowList } from '../common/window-list.ts'
import type { HeaderRule, Shell } from '../shell.ts'
import { type ChromiumWindow, openChromiumWindow } from './chromium-window.ts'
import { findBrowser } from './find-browser.ts'
import { openHiddenPage } from './hidden-page.ts'
import { launchBrowser } from './launch.ts'
import type { DevToolsPipe } from './pipe.ts'

interface BrowserWindowsParts {
  windows: WindowList<ChromiumWindow>
  pageDir: string
  browser?: string
  isHeadless: boolean
  userData(): string
  desk: MessageDesk
  recorder: Recorder
  openOutside(url: string): void
}

export interface BrowserWindows extends Pick<Shell, 'createWindow' | 'openHiddenPage' | 'setRequestHeaders'> {
  /** Asks each window to close. False when one of them stays open. */
  closeAll(): Promise<boolean>
  /** Resolves once the newest browser has ended and its profile is free. */
  browserGone(): Promise<void>
  /** A PNG picture of the page. */
  takePicture(): Promise<Buffer>
}

/** Opens the hub's windows. Each has its own browser, one after the other on the same profile. */
export function makeBrowserWindows(parts: BrowserWindowsParts): BrowserWindows {
  const { windows, isHeadless, userData } = parts
  let headerRules: readonly HeaderRule[] = []
  let lastBrowserGone = Promise.resolve()

  async function launch(background: string, before: Promise<void>): Promise<DevToolsPipe> {
    // Two browsers cannot share a profile, so a new window waits until the previous browser has ended.
    await before
    const browser = parts.browser ?? findBrowser()
    if (!browser) throw new Error('No Chromium, Chrome or Edge was found. Set HUB_CHROMIUM to a browser')
    const profile = join(userData(), 'browser')
    await mkdir(profile, { recursive: true })
    return launchBrowser({ browser, profile, isHeadless, background })
  }

  return {
    createWindow({ show, background }) {
      const before = lastBrowserGone
      const window = windows.add((id) =>
        openChromiumWindow({
          ...parts,
          id,
          isShown: show,
          userData: userData(),
          launch: () => launch(background, before),
          rules: () => headerRules,
        }),
      )
      lastBrowserGone = window.browserGone
      return window
    },
    openHiddenPage: async (url) => openHiddenPage((await windows.current().connection).pipe, url),
    async setRequestHeaders(rules) {
      headerRules = rules
      const connections = windows.open().map((window) => window.connection)
      await Promise.all(connections.map(async (connection) => (await connection).headerRules.set(rules)))
    },
    async closeAll() {
      for (const window of windows.open()) window.pressClose()
      if (windows.open().length > 0) return false
      await lastBrowserGone
      return true
    },
    browserGone: () => lastBrowserGone,
    async takePicture() {
      const window = windows.current()
      // A screenshot that is requested while the page is still being replaced never arrives.
      await window.firstLoad
      const { session } = await window.connection
      const { data } = await session.send('Page.captureScreenshot', { format: 'png' })
      return Buffer.from(data, 'base64')
    },
  }
}
