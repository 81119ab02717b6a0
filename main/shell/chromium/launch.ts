import { spawn } from 'node:child_process'
import { type DevToolsPipe, openPipe } from './pipe.ts'

export interface BrowserLaunchOptions {
  browser: string
  profile: string
  isHeadless: boolean
  background: string
}

/** Chromium reads only one switch of this kind, so it has to list all features to turn off. */
const FEATURES_OFF = ['LocalNetworkAccessChecks', 'Translate']

const SWITCHES = [
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--disable-quic',
  '--password-store=basic',
  '--use-mock-keychain',
  // These three keep the hub working at full speed while its window is hidden.
  '--disable-background-timer-throttling',
  '--disable-renderer-backgrounding',
  '--disable-backgrounding-occluded-windows',
  `--disable-features=${FEATURES_OFF.join(',')}`,
  // Allows the extension with the header rules to be loaded through the pipe.
  '--enable-unsafe-extension-debugging',
  '--remote-debugging-pipe',
  '--window-size=1460,800',
]

export function launchBrowser(options: BrowserLaunchOptions): DevToolsPipe {
  return openPipe(
    spawn(options.browser, browserArguments(options), {
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
      // Otherwise Ctrl+C in a terminal would end the browser as well, and the hub needs its page for an orderly quit.
      detached: process.platform !== 'win32',
    }),
  )
}

function browserArguments({ profile, isHeadless, background }: BrowserLaunchOptions): string[] {
  // A maximised headless window fills a virtual screen, which is tiny by default.
  const headless = isHeadless ? ['--headless', '--screen-info={1920x1080}'] : []
  // The sandbox does not work for root. The second switch hides the warning about that.
  const root = process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []
  // An application window needs an address from the start, and about:blank would open a window with tabs.
  const emptyPage = `data:text/html,<body style=background:${encodeURIComponent(background)}>`
  return [...SWITCHES, ...headless, ...root, `--user-data-dir=${profile}`, `--app=${emptyPage}`]
}
