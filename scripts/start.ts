/**
 * Builds the hub and opens it: on the sample studio, or on a real one with `--backend URL`.
 * Further arguments go to the hub itself.
 */
import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, readFileSync } from 'node:fs'
import { writeFile } from 'node:fs/promises'
import path from 'node:path'

import { startHub } from '../main/start/start.ts'
import { surviveForgottenFailures, thisMachine } from '../main/frame/this-machine.ts'
import { chromiumShell } from '../main/shell/chromium/chromium-shell.ts'
import { fillSampleStudio } from '../studio/sample-studio.ts'
import { startStudio } from '../studio/studio.ts'
import { placeDiffer } from '../test/tools/differ/place-differ.ts'
import { placeNimbrelCLI } from '../test/tools/nimbrel-cli/place-nimbrel-cli.ts'
import { requireBrowser } from './browser.ts'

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

function takeBackendArgument(args: string[]): string | undefined {
  const at = args.indexOf('--backend')
  return at === -1 ? undefined : args.splice(at, 2)[1]
}

/** Values that lead the hub to a backend, and what ends that backend again. */
async function chooseBackend(url: string | undefined) {
  if (url !== undefined) return { vars: { NIMBREL_BASE_URL: url }, stop: async () => {} }
  const studio = await startStudio({ keepsRequests: false })
  fillSampleStudio(studio)
  console.log(`The sample studio listens at ${studio.baseUrl}`)
  return { vars: { ...studio.hubVars, ...(await placeStandIns()) }, stop: studio.stop }
}

/** The maker's programs are no part of the project. The ones that stand in for them don't run on Windows. */
async function placeStandIns(): Promise<Record<string, string>> {
  if (isWindows) return {}
  const libsDir = path.join(root, '.cache/libs')
  await Promise.all([placeDiffer(libsDir), placeNimbrelCLI(libsDir)])
  return { LIBS_DIR: libsDir }
}

/** Electron's program is not part of its package; it is fetched at the first start, where that is possible. */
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

async function openInElectron(program: string, args: string[], vars: Record<string, string>): Promise<void> {
  build('--config', 'vite.main.config.ts')
  const child = spawn(program, [path.join(root, 'dist/main/entry-electron.js'), ...args], {
    stdio: 'inherit',
    env: { ...process.env, HUB_BUILD_VARS: JSON.stringify(vars) },
  })
  await once(child, 'exit')
}

async function openInBrowser(browser: string, args: string[], vars: Record<string, string>): Promise<void> {
  surviveForgottenFailures()
  const shell = chromiumShell({
    pageDir: path.join(root, 'dist/page'),
    browser,
    args: ['hub', 'hub', ...args],
    paths: { app: root },
    endProcess: () => {},
  })
  const hub = await startHub({ shell, machine: { ...thisMachine(), buildVars: vars } })
  process.once('SIGINT', hub.quit)
  process.once('SIGTERM', hub.quit)
  if (shell.isHeadless) {
    const picture = path.join(root, '.cache/window.png')
    await writeFile(picture, await shell.takePicture())
    console.log(`There is no display: a picture of the window is in ${picture}. Ctrl+C ends the hub.`)
  }
  await shell.ended
}

const args = process.argv.slice(2)
const backendUrl = takeBackendArgument(args)
build()
const backend = await chooseBackend(backendUrl)
const electron = findElectron()
if (electron) {
  await openInElectron(electron, args, backend.vars)
} else {
  const browser = requireBrowser()
  if (browser) await openInBrowser(browser, args, backend.vars)
  else console.error('Please install Chromium, Chrome or Edge: the hub draws its window with it.')
}
await backend.stop()
process.exit()
