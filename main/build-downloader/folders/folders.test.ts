import { mkdir, mkdtemp, readFile, rename, rm, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { DownloadInstallationDirectoriesChannels } from '../../../shared/installers/installation-directories.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import { manualClock } from '../../../test/clock.ts'
import { hasLinks } from '../../../test/has-links.ts'
import { hasOtherDrive, mountOtherDrive } from '../../../test/other-drive.ts'
import { isWindows, testPlatform } from '../../../test/test-platform.ts'
import { askDiskUsageWorker } from './ask-worker.ts'
import { makeFindFolder } from './find-folder.ts'
import type { FindFolder } from './find-folder.ts'
import { makeDiskSpace } from './disk-space.ts'
import type { DiskSources } from './disk-space.ts'
import { startNodeScript } from '../../shell/common/start-script.ts'
import { memoryShell } from '../../shell/memory/memory-shell.ts'
import { loadOrStartOver } from './start-over.ts'
import { makeDownloadInstallationDirectories } from './installation-directories.ts'
import { areNested, isWithin } from './nesting.ts'
import { makeUsedFolders } from './used-folders.ts'

let folder = ''
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'folders-'))
})
afterEach(() => rm(folder, { recursive: true, force: true }))

const startFindFolder = () => makeFindFolder({ file: path.join(folder, 'drives.json'), clock: systemClock })

const POWERSHELL = `
Caption    FreeSpace         Size
-------    ---------         ----
C:      100          1000
D:
E:      300          3000
`
const WMIC = 'Caption  FreeSpace  Size  \r\r\nC:       7          70    \r\r\n'
const DF = 'Filesystem 1024-blocks Used Available Capacity Mounted on\n/dev/sda1 10 4 6 40% /games\n'

/** A machine that has only the given programs. */
function machine(outputs: Record<string, string>, changes: Partial<DiskSources> = {}) {
  const runs: string[] = []
  const disks = makeDiskSpace({
    platform: 'win32',
    release: '10.0.22631',
    // Windows itself writes the name like this, and a copy of the environment keeps it.
    env: { windir: 'C:\\Windows' },
    nativeModule: null,
    askWorker: () => Promise.resolve(null),
    exists: () => false,
    runTool: ([program = '', ...args]) => {
      runs.push([program, ...args].join(' '))
      const output = program === 'where' && args[0]! in outputs ? 'found' : outputs[program]
      return output === undefined ? Promise.reject(new Error(`No ${program}`)) : Promise.resolve(output)
    },
    ...changes,
  })
  return { disks, runs, outputs }
}

const wmi = 'powershell Get-CimInstance -ClassName Win32_LogicalDisk | Select-Object Caption, FreeSpace, Size'

test("on Windows the output of the tool's test run answers the first query, and after a failure a tool is chosen again", async () => {
  const { disks, runs, outputs } = machine({ powershell: POWERSHELL, wmic: WMIC })
  expect(await disks.getDiskUsage('c:\\Games')).toEqual({ diskPath: 'C:', free: 100, size: 1000 })
  expect(runs.filter((run) => run === wmi)).toHaveLength(1)
  expect(await disks.getAllDiskUsage()).toEqual({
    'C:': { diskPath: 'C:', free: 100, size: 1000 },
    'E:': { diskPath: 'E:', free: 300, size: 3000 },
  })
  expect(runs.filter((run) => run === wmi)).toHaveLength(2)
  await expect(disks.getDiskUsage('D:\\Games')).rejects.toThrow('EmptySizeError')

  delete outputs['powershell']
  expect(await disks.getDiskUsage('C:\\Games')).toEqual({ diskPath: 'C:', free: 7, size: 70 })
})

test('old releases of Windows use the old tool, and a query for an unknown disk fails', async () => {
  const old = machine({ powershell: POWERSHELL, wmic: WMIC }, { release: '6.1.7601' })
  expect((await old.disks.getDiskUsage('C:\\')).free).toBe(7)
  expect(old.runs).not.toContain(wmi)
  await expect(old.disks.getDiskUsage('Z:\\')).rejects.toThrow('NoMatchError')
})

test('the native module is preferred', async () => {
  const nativeModule = { getDiskUsage: () => ({ free: '5', total: 50 }), getAllDisksUsage: () => [] }
  const drives = [
    { path: 'C:\\', free: 1, total: '10' },
    { path: '\\\\server', free: 1, total: 1 },
  ]
  const changes = { nativeModule, askWorker: () => Promise.resolve(drives) }
  const windows = machine({}, changes).disks
  expect(await windows.getDiskUsage('C:\\Games')).toEqual({ diskPath: 'C:', free: 5, size: 50 })
  expect(await windows.getAllDiskUsage()).toEqual({ 'C:': { diskPath: 'C:', free: 1, size: 10 } })
  const mac = machine({}, { ...changes, platform: 'darwin' }).disks
  expect((await mac.getDiskUsage('/Volumes/Games/Comet')).diskPath).toBe('Games')
})

test.skipIf(isWindows)(
  'elsewhere the space for a missing folder is that of its nearest existing parent',
  async () => {
    const { disks, runs } = machine({ df: DF }, { platform: 'linux' })
    const usage = { diskPath: '/games', free: 6 * 1024, size: 10 * 1024 }
    expect(await disks.getDiskUsage(path.join(folder, 'new', 'game'))).toEqual(usage)
    expect(runs).toEqual([`df -Pk -- ${folder}`])
    expect(await disks.getAllDiskUsage()).toEqual({ '/games': usage })
    await expect(disks.getDiskUsage('games')).rejects.toThrow(
      'The following path is invalid (should start by /): games',
    )
  },
)

test.each([
  ['process.on("message", () => process.send({ results: [1] }))', [1]],
  ['process.on("message", () => process.send({ error: "No disk" }))', 'No disk'],
  ['process.on("message", () => process.send("?"))', 'Unknown message from child process'],
  ['process.exit()', 'The disk-usage worker ended without an answer'],
])('the result of a worker that runs %s', async (source, expected) => {
  const answer = await askDiskUsageWorker({ startScript: startNodeScript, moduleFile: '', source }).catch(
    (error: Error) => error.message,
  )
  expect(answer).toEqual(expected)
})

test('a worker that hangs is given up, and the real one calls the native module', async () => {
  const clock = manualClock()
  const stalled = askDiskUsageWorker({
    startScript: startNodeScript,
    moduleFile: '',
    source: 'setInterval(() => {}, 1000)',
    clock,
  })
  void clock.advance(10_000)
  await expect(stalled).rejects.toThrow('does not answer')

  const moduleFile = path.join(folder, 'diskusage.cjs')
  expect(await askDiskUsageWorker({ startScript: startNodeScript, moduleFile })).toBeNull()
  const disks = [{ path: '/', free: 1, total: 2 }]
  await writeFile(moduleFile, `exports.getAllDisksUsage = () => ${JSON.stringify(disks)}`)
  expect(await askDiskUsageWorker({ startScript: startNodeScript, moduleFile })).toEqual(disks)
})

test.each([
  ['D:\\Games', 'D:\\Games\\New', true],
  ['D:\\Games', 'D:\\', true],
  ['D:\\Games', 'd:\\games\\new', true],
  ['D:\\Games', 'E:\\Games', false],
  ['D:\\Games', 'D:\\Games 2', false],
  ['D:\\Games', 'D:\\Games', true],
])('whether %s and %s are nested', (first, second, expected) => {
  expect(areNested(first, second, 'win32')).toBe(expected)
})

test.each([
  ['/games/comet', 'win32', 'comet'],
  ['/GAMES/Comet/', 'darwin', 'comet'],
  ['/GAMES/Comet/', 'linux', null],
  ['/games', 'linux', 'comet'],
  ['/games/comet/data', 'linux', 'comet'],
  ['/games/comet 2', 'linux', null],
  ['/games/lyra', 'linux', null],
] as const)('the folder %s is used on %s by this build: %s', (folder, platform, user) => {
  const folders = makeUsedFolders(platform)
  folders.add(() => [{ controlId: 'lyra', folder: '/games/lyra' }])
  folders.add(() => [{ controlId: 'comet', folder: '/games/comet' }])
  expect(folders.findUser(folder, 'lyra')).toBe(user)
})

const soon: Clock['after'] = (_ms, run) => systemClock.after(0, run)

function startDirectories({ platform = testPlatform, programData = path.join(folder, 'machine') } = {}) {
  const file = path.join(folder, 'data', 'dbdirectory.json')
  const builtInDir = path.join(folder, 'builds')
  const directories = makeDownloadInstallationDirectories({
    // The hub retries several times to write to a folder, so the pauses are skipped.
    machine: { platform, env: { ProgramData: programData }, clock: { ...systemClock, after: soon } },
    file,
    builtInDir,
    diskSpace: machine({}).disks,
  })
  return { directories, file, builtInDir }
}

test('new folders are only in memory until they are saved, and the default folder is never removed', async () => {
  const { directories, file, builtInDir } = startDirectories()
  const [games, more] = [path.join(folder, 'games'), path.join(folder, 'more')]
  await directories.loadFromStorage()
  await directories.addNewDirectory(games)
  const added = await directories.addNewDirectory(more + path.sep)
  expect(added).toMatchObject({ right: { newDirectoryPath: more } })
  const nested = await directories.addNewDirectory(path.join(games, 'inner'))
  expect(isLeft(nested) && nested.left).toBe('New path is relative to other registered download directories')
  for (const nowhere of ['', '.', 'games']) {
    expect(isLeft(await directories.addNewDirectory(nowhere))).toBe(true)
  }
  // The built-in folder is not on the list, so folders inside it can be added.
  expect(isLeft(await directories.addNewDirectory(path.join(builtInDir, 'inner')))).toBe(false)

  directories.setDefaultDirectory({ path: games })
  const left = directories.removeDirectory([{ path: games }, { path: path.join(builtInDir, 'inner') }])
  expect(left.map((entry) => entry.path)).toEqual([builtInDir, games, more])
  await expect(readFile(file)).rejects.toThrow('ENOENT')
  await directories.syncDirectory()
  directories.setDefaultDirectory({ path: '/elsewhere' })
  expect(directories.getDefaultDirectory()).toBe(builtInDir)
  await directories.loadFromStorage()
  expect(directories.getDefaultDirectory()).toBe(games)
})

test('a missing default folder is chosen and saved, and a damaged list causes an error', async () => {
  const { directories, file, builtInDir } = startDirectories()
  directories.setDefaultDirectory({ path: '' })
  expect(directories.getDefaultDirectoryId()).toBe(builtInDir)
  const saved = () => readFile(file, 'utf8').then(JSON.parse, () => null)
  await expect.poll(saved).toEqual({ map: [], default: builtInDir })
  const games = path.join(folder, 'games')
  await directories.addNewDirectory(games)
  directories.setDefaultDirectory({ path: '' })
  expect(directories.getDefaultDirectoryId()).toBe(games)
  await expect.poll(saved).toEqual({ map: [{ path: games }], default: games })
  await writeFile(file, '{"map":')
  await expect(directories.loadFromStorage()).rejects.toThrow('formatError')
})

test('the member learns which list is damaged, and a copy is kept if they start over', async () => {
  const { directories, file, builtInDir } = startDirectories()
  await mkdir(path.dirname(file))
  await writeFile(file, '{"map":')
  const load = async (pressedButton: number) => {
    const shell = memoryShell({ userData: folder })
    shell.answers.messageBox.push(pressedButton)
    await loadOrStartOver({ directories, file, productName: 'Hub', shell }).finally(() =>
      expect(shell.recorded('messageBox')).toMatchObject([{ message: expect.stringContaining(file) }]),
    )
  }
  await expect(load(0)).rejects.toThrow('status 1')
  expect(await readFile(file, 'utf8')).toBe('{"map":')

  await load(1)
  expect(directories.getDirectoryList()).toEqual([{ path: builtInDir }])
  expect(await readFile(`${file}.aside`, 'utf8')).toBe('{"map":')
})

test.each([{ windir: 'C:\\Windows' }, {}])(
  'with %j a tool is searched for only in the folder of the system',
  async (env) => {
    const looked: string[] = []
    const exists = (file: string) => (looked.push(file), false)
    await expect(machine({}, { env, exists }).disks.getAllDiskUsage()).rejects.toThrow()
    expect(looked.filter((file) => !file.startsWith('C:\\Windows\\System32\\'))).toEqual([])
    expect(looked.length > 0).toBe('windir' in env)
  },
)

test.each([
  ['C:\\ProgramData', 'c:\\programdata\\Games', true],
  ['C:\\ProgramData', 'c:\\programdata', true],
  ['C:\\ProgramData', 'C:\\ProgramDataOld', false],
  ['C:\\ProgramData', 'D:\\ProgramData', false],
])('%s contains %s: %s', (folder, target, holds) => {
  expect(isWithin(folder, target, 'win32')).toBe(holds)
})

test('no builds can be installed in ProgramData', async () => {
  const refused = await startDirectories({
    platform: 'win32',
    programData: folder,
  }).directories.addNewDirectory(path.join(folder, 'games'))
  expect(isLeft(refused) && refused.left).toBe('Create Directory Failed')
})

test('a folder that cannot be created is not registered', async () => {
  const { directories, builtInDir } = startDirectories()
  await writeFile(path.join(folder, 'file'), '')
  const refused = await directories.addNewDirectory(path.join(folder, 'file', 'games'))
  expect(isLeft(refused) && refused.left).toBe('Create Directory Failed')
  expect(directories.getDirectoryList()).toEqual([{ path: builtInDir }])
})

test.runIf(hasLinks)('a link to a folder does not count as a folder', async () => {
  const { directories } = startDirectories()
  await mkdir(path.join(folder, 'games'))
  await symlink(path.join(folder, 'games'), path.join(folder, 'link'))
  const checks = ['games', 'link', 'missing'].map((name) =>
    directories.checkFolderExistence(path.join(folder, name)),
  )
  expect(await Promise.all(checks)).toEqual([true, false, false])
})

test.runIf(hasLinks)(
  'a folder behind a link is found, and a folder on a disconnected drive does not count as gone',
  async () => {
    await mkdir(path.join(folder, 'drive/games/Comet'), { recursive: true })
    await symlink(path.join(folder, 'drive/games'), path.join(folder, 'link'))
    const findFolder = await startFindFolder()
    const look = () =>
      Promise.all(
        ['link', 'link/Comet', 'link/Lights', 'drive/games/Comet'].map((name) =>
          findFolder(path.join(folder, name)),
        ),
      )
    expect(await look()).toEqual(['there', 'there', 'gone', 'there'])
    await rename(path.join(folder, 'drive'), path.join(folder, 'unplugged'))
    expect(await look()).toEqual(['out of reach', 'out of reach', 'out of reach', 'out of reach'])
  },
)

test.runIf(hasOtherDrive)('the drive of a new folder is remembered before its first build', async () => {
  const hub = await startTestHub()
  onTestFinished(() => hub.stop())
  const games = path.join(folder, 'games')
  const takeDriveAway = await mountOtherDrive(games)
  const { addNewDirectory, findFolder } = DownloadInstallationDirectoriesChannels
  expect(isLeft(await hub.page.ask(addNewDirectory, games))).toBe(false)
  await takeDriveAway()
  expect(await hub.page.ask(findFolder, path.join(games, 'Comet'))).toBe('out of reach')
})

test.runIf(hasOtherDrive).each([
  ['builds', 'Comet'],
  ['builds that are being installed', 'Lights'],
])('%s do not count as gone when their disconnected drive leaves an empty folder', async (_what, seen) => {
  const mountPoint = path.join(folder, 'games')
  const takeDriveAway = await mountOtherDrive(mountPoint)
  await mkdir(path.join(mountPoint, 'Comet'))
  const look = async (find: FindFolder) =>
    Promise.all(['Comet', 'Lights'].map((name) => find(path.join(mountPoint, name))))
  const find = await startFindFolder()
  expect(await find(path.join(mountPoint, seen))).toBe(seen === 'Comet' ? 'there' : 'gone')

  await takeDriveAway()
  expect(await look(find)).toEqual(['out of reach', 'out of reach'])
  await vi.waitFor(async () => expect(await look(await startFindFolder())).not.toContain('gone'))
})
