import { spawn } from 'node:child_process'
import { type DevToolsPipe, openPipe } from './pipe.ts'

export interface BrowserLaunchOptions {
  browser: string
  profile: string
  isHeadless: boolean
  background: string
}

/** A switch counts once, so all names that are turned off stand in one. */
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
  // A hidden hub goes on working at full speed.
  '--disable-background-timer-throttling',
  '--disable-renderer-backgrounding',
  '--disable-backgrounding-occluded-windows',
  `--disable-features=${FEATURES_OFF.join(',')}`,
  // Lets the pipe load the extension with the header rules.
  '--enable-unsafe-extension-debugging',
  '--remote-debugging-pipe',
  '--window-size=1460,800',
]

export function launchBrowser(options: BrowserLaunchOptions): DevToolsPipe {
  return openPipe(
    spawn(options.browser, browserArguments(options), {
      stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
      // Ctrl+C in a terminal reaches the whole group of processes, and the hub still needs its page to quit in order.
      detached: process.platform !== 'win32',
    }),
  )
}

function browserArguments({ profile, isHeadless, background }: BrowserLaunchOptions): string[] {
  // Headless, "maximised" is the whole screen, and that is tiny unless told.
  const headless = isHeadless ? ['--headless', '--screen-info={1920x1080}'] : []
  // Root has no sandbox; the second switch spares the page the warning bar.
  const root = process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []
  // An application window needs an address from the start, and about:blank would open one with tabs.
  const emptyPage = `data:text/html,<body style=background:${encodeURIComponent(background)}>`
  return [...SWITCHES, ...headless, ...root, `--user-data-dir=${profile}`, `--app=${emptyPage}`]
}
