/**
 * Starts a complete hub with its real page in a browser:
 *
 *   const hub = await startBrowserHub({ studio: { buildVars: studio.hubVars } })
 *   await hub.page.getByRole('button', { name: 'Sign in' }).click()
 *
 * `hub.page` is a Playwright page. This needs an installed browser: check `hasBrowser`.
 */
import path from 'node:path'

import { chromium } from 'playwright-core'
import type { ConnectOverCDPTransport, Page } from 'playwright-core'

import { chromiumShell } from '../../main/shell/chromium/chromium-shell.ts'
import type { ChromiumShell } from '../../main/shell/chromium/chromium-shell.ts'
import { findBrowser } from '../../main/shell/chromium/find-browser.ts'
import { PATIENCE_MS } from '../patience.ts'
import { buildPage } from './built-page.ts'
import { confirmFolders } from './confirm-folders.ts'
import { runHub } from './hub.ts'
import type { HubOptions, RunningHub } from './hub.ts'

export const hasBrowser = findBrowser() !== null

export interface BrowserHubOptions extends HubOptions<ChromiumShell> {
  /** Does not skip the screen on which members confirm their folders. */
  isFirstStart?: boolean
}
export type BrowserHub = RunningHub<ChromiumShell, Page>

export async function connectToPage(transport: ConnectOverCDPTransport): Promise<Page> {
  const patience = { timeout: PATIENCE_MS }
  const browser = await chromium.connectOverCDP(transport, patience)
  const context = browser.contexts()[0]!
  context.setDefaultTimeout(PATIENCE_MS)
  const page = context.pages()[0]!
  await page.waitForLoadState()
  return page
}

/** The hub looks for its tools in `shell.paths.app`, where `prepare` can put some. */
export const startBrowserHub = (options: BrowserHubOptions = {}): Promise<BrowserHub> =>
  startHubInBrowser(async (shell) => connectToPage(await shell.playwrightTransport()), options)

/** The caller decides how the page is controlled. */
export async function startHubInBrowser<DrivenPage>(
  openPage: (shell: ChromiumShell) => Promise<DrivenPage>,
  options: BrowserHubOptions,
): Promise<RunningHub<ChromiumShell, DrivenPage>> {
  const pageDir = await buildPage()
  const makeShell = (folder: string, args: string[]) =>
    chromiumShell({
      pageDir,
      args,
      headless: true,
      paths: { app: folder, defaultUserData: path.join(folder, 'default') },
      endProcess: () => {},
    })
  const prepare = async (shell: ChromiumShell) => {
    if (!options.isFirstStart) await confirmFolders(shell)
    await options.prepare?.(shell)
  }
  return runHub({ makeShell, openPage }, { ...options, prepare })
}
