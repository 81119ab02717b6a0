import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { DEFAULT_APP_SETTING } from '../../../../shared/frame/settings.ts'
import { manualClock } from '../../../../test/clock.ts'
import { startTestHub } from '../../../../test/harness/hub.ts'
import { writeProgram } from '../../../../test/tools/place-program.ts'
import { recordedArguments, placeRecordingProgram } from '../../../../test/tools/updater/recording-program.ts'
import { memoryShell } from '../../../shell/memory/memory-shell.ts'
import { parseOptions, tryRunCLI } from '../../command-line-verbs.ts'
import { makeSquirrelEventFileLogger } from './installer-log.ts'

const { appVars } = await startTestHub().then(async (hub) => {
  await hub.stop()
  return hub.hub
})

let home: string
const at = (...names: string[]) => path.join(home, ...names)
const local = (...names: string[]) => at('AppData', 'Local', ...names)
const userData = (...names: string[]) => at('AppData', 'Roaming', 'Kelvo Hub', ...names)
const updateTool = () => local('tx-kelvo-hub', 'Update.exe')
const commandShell = () => at('System32', 'cmd.exe')

/** Does the work of the uninstall script on systems other than Windows. */
const REMOVE_NAMED_FOLDERS = `
  import { rmSync } from 'node:fs'
  for (const [name, folder] of Object.entries(process.env)) {
    if (name.startsWith('HUB_FOLDER_')) rmSync(folder, { recursive: true })
  }`

beforeEach(async () => {
  home = await mkdtemp(path.join(os.tmpdir(), 'hub-installer-'))
  await placeRecordingProgram(updateTool())
  await writeProgram(commandShell(), REMOVE_NAMED_FOLDERS)
})
afterEach(() => rm(home, { recursive: true, force: true, maxRetries: 5 }))

/** Starts the installed hub with an option of the installer. */
const handle = (option: string, version = '1.2.0', folder = `app-${version}`) =>
  handleAll([option], version, folder)

function handleAll(given: string[], version: string, folder: string) {
  const args = ['Kelvo Hub.exe', ...given]
  const shell = memoryShell({
    userData: at('AppData', 'Roaming', 'kelvo'),
    args,
    paths: { exe: local('tx-kelvo-hub', folder, 'Kelvo Hub.exe') },
  })
  const clock = manualClock()
  const isHandled = tryRunCLI({
    shell,
    machine: {
      platform: 'win32',
      arch: 'x64',
      env: { PATH: '/bin:/usr/bin', APPDATA: at('AppData', 'Roaming'), ComSpec: commandShell() },
      homeDir: home,
      clock,
      fetch: globalThis.fetch,
    },
    appVars: { ...appVars, vars: { ...appVars.vars, APP_VERSION: version } },
    options: parseOptions(args),
    logFolder: userData('log'),
  })
  return { clock, isHandled, shell }
}

const readLog = () => readFile(local('KelvoHubTemp', 'tx-kelvo-hub-install.log'), 'utf8')

async function fill(...folders: string[]): Promise<void> {
  for (const folder of folders) {
    await mkdir(folder, { recursive: true })
    await writeFile(path.join(folder, 'content'), '')
  }
}

test.each(['--squirrel-install=1.2.0', '--squirrel-updated'])(
  '%s creates the shortcut, registers the URL scheme and quits after a second',
  async (option) => {
    const { clock, isHandled, shell } = handle(option)
    expect(await recordedArguments(updateTool())).toEqual(['--createShortcut', 'Kelvo Hub.exe'])
    expect(shell.recorded('registerUrlScheme')).toEqual([{ scheme: 'kelvo-hub' }])
    await vi.waitFor(() => expect(clock.pending()).toBe(1))
    await clock.advance(1000)
    expect(await isHandled).toBe(true)
    expect(await readLog()).toMatch(
      /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3} \([+-]\d\d:\d\d\) \[INFO\]: \{\n {2}"info": "squirrel-install or/,
    )
  },
)

test.each([
  ['1.2.0-alpha.3', 'app-1.2.0-alpha3', ['app-1.2.0-alpha3', 'packages']],
  ['1.2.0-alpha.3', 'app-1.2.0-alpha.3', ['app-1.2.0-alpha.3', 'app-1.2.0-alpha3', 'packages']],
  ['1.2.0', 'app-1.2.0', ['app-1.1.0', 'app-1.2.0', 'app-1.2.0-alpha2', 'app-1.2.0-alpha3', 'packages']],
])('after the first run of %s in %s the folders %j are left', async (version, folder, left) => {
  const versions = ['app-1.1.0', 'app-1.2.0-alpha2', 'app-1.2.0-alpha3', folder, 'packages']
  await fill(...versions.map((name) => local('tx-kelvo-hub', name)))
  const { isHandled, shell } = handle('--squirrel-firstrun', version, folder)
  expect(await isHandled).toBe(false)
  // Autostart must not use the folder of this version, which the next update removes.
  const exe = local('tx-kelvo-hub', 'Kelvo Hub.exe')
  expect(shell.recorded('loginItem')).toEqual([{ isOn: true, exe, args: ['--silent'] }])
  expect(await recordedArguments(updateTool())).toEqual(['--createShortcut', 'Kelvo Hub.exe'])
  await vi.waitFor(async () => {
    const names = await readdir(local('tx-kelvo-hub'))
    expect(names.filter((name) => !name.startsWith('Update.exe'))).toEqual(left)
  })
})

test('the first run after an update leaves autostart off for members who have turned it off', async () => {
  await fill(userData('persist'))
  const setting = { ...DEFAULT_APP_SETTING, autoStartNimbrelOnWinStart: false }
  await writeFile(userData('persist', 'setting'), JSON.stringify(setting))
  const { isHandled, shell } = handle('--squirrel-firstrun')
  await isHandled
  expect(shell.recorded('loginItem')).toMatchObject([{ isOn: false }])
})

test('the first run after an update keeps what the member has chosen in the settings of Windows', async () => {
  const { isHandled, shell } = handle('--squirrel-firstrun')
  shell.loginItem.set(true, '', [])
  await isHandled
  expect(shell.recorded('loginItem')).toHaveLength(1)
})

test('a missing update tool is looked for three times before the hub gives up', async () => {
  await rm(updateTool())
  const printed = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { clock, isHandled } = handle('--squirrel-firstrun')
  await isHandled
  await clock.advance(5999)
  expect(printed).not.toHaveBeenCalled()
  await clock.advance(1)
  expect(printed).toHaveBeenCalledWith(`Path ${updateTool()} does not exist after 3 retries.`)
  printed.mockRestore()
})

test('an uninstall removes what the hub has stored on the machine, despite invalid entries, and nothing else', async () => {
  const builds = [at('games', 'comet'), at('games', 'lyra'), at('staging', 'a'), at('kelvo-hub-cache')]
  const foreign = [at('Documents'), at('games', 'other')]
  await fill(
    ...builds,
    ...foreign,
    userData('persist'),
    userData('app-storage', 'appdata', 'download-manager'),
  )
  const stored = (name: string, content: unknown) =>
    writeFile(userData('app-storage', 'appdata', name), JSON.stringify(content))
  await stored('download-manager/dbcontrol.json', {
    map: {
      a: { appDirectory: builds[0] },
      removed: null,
      odd: { appDirectory: 7 },
      documents: { appDirectory: at('Documents') },
      b: { appDirectory: builds[1] },
    },
  })
  await stored('smartbuild-nbctlmp', [null, {}, { pathStaging: builds[2] }])
  await stored('download-manager/dbLocalCacheDirectory.json', { path: builds[3] })
  const startMenu = at('AppData', 'Roaming', 'Microsoft', 'Windows', 'Start Menu', 'Programs')
  await mkdir(startMenu, { recursive: true })
  await writeFile(path.join(startMenu, 'Kelvo Hub.lnk'), '')

  const { clock, isHandled, shell } = handle('--squirrel-uninstall')
  expect(await recordedArguments(updateTool())).toEqual(['--removeShortcut', 'Kelvo Hub.exe'])
  await vi.waitFor(() => expect(clock.pending()).toBe(1))
  await clock.advance(1000)
  expect(await isHandled).toBe(true)
  for (const folder of [...builds, userData()]) await expect.poll(() => existsSync(folder)).toBe(false)
  for (const folder of foreign) expect([folder, existsSync(folder)]).toEqual([folder, true])
  expect(await readdir(startMenu)).toEqual([])
  expect(shell.recorded('loginItem')).toMatchObject([{ isOn: false }])
  expect(shell.recorded('unregisterUrlScheme')).toEqual([{ scheme: 'kelvo-hub' }])
  expect(await readLog()).toContain('is left alone')
})

test('an uninstall keeps a folder that holds the cache of an earlier hub beside other files', async () => {
  const downloads = userData('app-storage', 'appdata', 'download-manager')
  await fill(at('games', 'shared'), downloads)
  const place = { path: at('games', 'shared') }
  await writeFile(path.join(downloads, 'dbLocalCacheDirectory.json'), JSON.stringify(place))
  const { clock, isHandled } = handle('--squirrel-uninstall')
  await vi.waitFor(() => expect(clock.pending()).toBe(1))
  await clock.advance(1000)
  await isHandled
  await expect.poll(() => existsSync(userData())).toBe(false)
  expect(existsSync(place.path)).toBe(true)
})

test('an uninstall continues despite an incomplete store and a missing command shell', async () => {
  await rm(commandShell())
  await fill(at('kelvo-hub-cache'), userData('app-storage', 'appdata', 'download-manager'))
  const appData = userData('app-storage', 'appdata')
  await writeFile(path.join(appData, 'download-manager', 'dbcontrol.json'), '{"map":{"a"')
  await writeFile(
    path.join(appData, 'download-manager', 'dbLocalCacheDirectory.json'),
    JSON.stringify({ path: at('kelvo-hub-cache') }),
  )
  const { clock, isHandled } = handle('--squirrel-uninstall')
  await vi.waitFor(() => expect(clock.pending()).toBe(1))
  await clock.advance(1000)
  await isHandled
  expect([existsSync(at('kelvo-hub-cache')), existsSync(userData())]).toEqual([false, false])
  expect(await readLog()).toContain('Remove buildinfo error')
})

test.each([
  [['kelvo-hub://redirect-page', '--squirrel-uninstall']],
  [['--squirrel-uninstall', 'kelvo-hub://redirect-page']],
  [['--silent', '--squirrel-uninstall']],
])('an installer option that does not come from the installer is ignored: %j', async (args) => {
  await fill(userData())
  const { isHandled, shell } = handleAll(args, '1.2.0', 'app-1.2.0')
  expect(await isHandled).toBe(false)
  expect(existsSync(userData())).toBe(true)
  expect(shell.record).toEqual([])
})

test('an obsolete version quits at once, and without an installer option the hub starts', async () => {
  expect(await handle('--squirrel-obsolete').isHandled).toBe(true)
  expect(await handle('--silent').isHandled).toBe(false)
})

test('the log keeps one older file', async () => {
  const logFilePath = at('logs', 'install.log')
  const log = makeSquirrelEventFileLogger({ logFilePath, clock: manualClock(), maxLogSizeInBytes: 50 })
  for (const entry of ['first', 'second', 'third']) log.warn(`${entry} ${'.'.repeat(30)}`)
  expect(await readFile(logFilePath, 'utf8')).toContain('[WARN]: "third')
  expect(await readFile(`${logFilePath}.backup`, 'utf8')).toContain('"second')
  expect(await readdir(at('logs'))).toHaveLength(2)
})
