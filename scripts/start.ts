import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, readFileSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { chromium } from 'playwright-core'

import { quitOnSignals, logUnhandledErrors, thisMachine } from '../main/frame/this-machine.ts'
import { chromiumShell } from '../main/shell/chromium/chromium-shell.ts'
import type { ChromiumShell } from '../main/shell/chromium/chromium-shell.ts'
import { ShellExit } from '../main/shell/common/shell-exit.ts'
import { startHub } from '../main/start/start.ts'
import { fillSampleStudio } from '../studio/sample-studio.ts'
import { paceOf } from '../studio/services/assistant.ts'
import { startStudio } from '../studio/studio.ts'
import type { Studio } from '../studio/studio.ts'
import { confirmFolders } from '../test/harness/confirm-folders.ts'
import { signInAs } from '../test/harness/sign-in-as.ts'
import { tellOfDeploys } from '../test/harness/tell-news.ts'
import { untilSettled } from '../test/harness/use-screen.ts'
import { requireBrowser } from './browser.ts'
import { placeStandIns } from './stand-ins.ts'
import { readStartOptions, usage } from './start/options.ts'
import type { StartOptions } from './start/options.ts'

const root = path.dirname(import.meta.dirname)
const isWindows = process.platform === 'win32'

function build(...args: string[]): void {
  const { status } = spawnSync('vite', ['build', '--logLevel=warn', ...args], {
    cwd: root,
    stdio: 'inherit',
    shell: isWindows,
  })
  if (status !== 0) process.exit(1)
}

/** Starts the sample studio unless a backend was named. Returns the settings that connect the hub to it. */
async function chooseBackend({ backendUrl, platform }: StartOptions) {
  const pageVars: Record<string, string> = platform ? { PAGE_PLATFORM: platform } : {}
  if (backendUrl !== undefined) return { vars: { NIMBREL_BASE_URL: backendUrl, ...pageVars }, studio: null }
  // Otherwise a game exits so quickly that "Play" seems to do nothing.
  process.env['SAMPLE_GAME_SECONDS'] ??= '20'
  const studio = await startStudio({ keepsRequests: false })
  fillSampleStudio(studio)
  paceOf(studio.world).pauseMs = 30
  console.log(`The sample studio listens at ${studio.baseUrl}`)
  const { buildVars, env } = await placeStandIns()
  // Settings of the real environment win, so that developers with a console's real tools use their real devkits.
  Object.assign(process.env, { ...env, ...process.env })
  return { vars: { ...studio.hubVars, ...buildVars, ...pageVars }, studio }
}

type Backend = Awaited<ReturnType<typeof chooseBackend>>

/** Electron's package does not contain its program. It is downloaded at the first start, if possible. */
function findElectron(): string | null {
  const folder = path.join(root, 'node_modules/electron')
  const nameFile = path.join(folder, 'path.txt')
  if (!existsSync(nameFile)) {
    console.log('Looking for Electron …')
    spawnSync(process.execPath, [path.join(folder, 'install.js')], { stdio: 'ignore', timeout: 300_000 })
  }
  if (!existsSync(nameFile)) return null
  const program = path.join(folder, 'dist', readFileSync(nameFile, 'utf8'))
  return existsSync(program) ? program : null
}

async function openInElectron(
  { hubArgs }: StartOptions,
  program: string,
  { vars }: Backend,
): Promise<number> {
  build('--config', 'vite.main.config.ts')
  const child = spawn(program, [path.join(root, 'dist/main/entry-electron.js'), ...hubArgs], {
    stdio: 'inherit',
    env: { ...process.env, HUB_BUILD_VARS: JSON.stringify(vars) },
  })
  // The hub handles Ctrl+C itself, and needs the studio until it has quit.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => child.kill(signal))
  const [status] = (await once(child, 'exit')) as [number | null]
  return status ?? 1
}

async function openInBrowser(
  { hubArgs, memberName }: StartOptions,
  browser: string,
  { vars, studio }: Backend,
): Promise<number> {
  logUnhandledErrors()
  const shell = chromiumShell({
    pageDir: path.join(root, 'dist/page'),
    browser,
    args: ['hub', 'hub', ...hubArgs],
    paths: { app: root },
    endProcess: () => {},
  })
  try {
    if (memberName) await confirmFolders(shell)
    const hub = await startHub({ shell, machine: { ...thisMachine(shell), buildVars: vars } })
    quitOnSignals(hub)
    if (studio) tellOfDeploys(hub, studio.world)
    if (memberName && studio) await signInAs(memberName, hub, studio)
  } catch (thrown) {
    // A second start and a failed start end here. The hub has already reported the reason.
    if (!(thrown instanceof ShellExit)) throw thrown
  }
  if (shell.isHeadless) void savePicture(shell, studio).catch(() => {})
  return shell.ended
}

async function savePicture(shell: ChromiumShell, studio: Studio | null): Promise<void> {
  const browser = await chromium.connectOverCDP(await shell.playwrightTransport())
  await untilSettled(browser.contexts()[0]!.pages()[0]!, studio ?? { requests: [] }, { quietMs: 1000 })
  const picture = path.join(root, '.cache/window.png')
  await mkdir(path.dirname(picture), { recursive: true })
  await writeFile(picture, await shell.takePicture())
  await browser.close()
  console.log(
    `There is no display, so a picture of the window was saved to ${picture}. Press Ctrl+C to quit the hub.`,
  )
}

async function open(options: StartOptions): Promise<number> {
  build()
  const backend = await chooseBackend(options)
  // `--as` needs a hub in this process, which Electron does not allow.
  const electron = options.memberName ? null : findElectron()
  if (electron) return openInElectron(options, electron, backend)
  const browser = requireBrowser()
  if (browser) return openInBrowser(options, browser, backend)
  console.error('Please install Chromium, Chrome or Edge. The hub shows its window in it.')
  return 1
}

const options = readStartOptions(process.argv.slice(2))
if (options._tag === 'Left') {
  console.error(`${options.left}\n\n${usage}`)
  process.exit(1)
}
try {
  // The sample studio would otherwise keep this process running.
  process.exit(await open(options.right))
} catch (thrown) {
  console.error(thrown)
  process.exit(1)
}
