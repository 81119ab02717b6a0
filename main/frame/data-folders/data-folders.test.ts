import { chmod, mkdir, mkdtemp, readdir, readFile, rm, stat, symlink, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { serialize } from 'node:v8'

import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'

import type { Clock } from '../../../shared/core/clock.ts'
import { DownloadInstallationDirectoriesChannels } from '../../../shared/installers/installation-directories.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import { hasLinks } from '../../../test/has-links.ts'
import { isWindows } from '../../../test/test-platform.ts'
import { getProgramDataDir } from './data-dir-paths.ts'
import { ImportProgramDataHelper, relocate } from './import-program-data.ts'
import { ensureAppDataWritable } from './open-up.ts'
import { canWriteInDir, canWriteInDirs, ensureAndAddWritePrivilege } from './write-checks.ts'

let folder: string
const at = (...names: string[]) => path.join(folder, ...names)
const write = async (name: string, content = '') => {
  await mkdir(path.dirname(at(name)), { recursive: true })
  await writeFile(at(name), content)
}
beforeEach(async () => {
  folder = await mkdtemp(path.join(os.tmpdir(), 'hub-folders-'))
})
afterEach(() => rm(folder, { recursive: true }))

test('a write check removes its own probe file and those of earlier checks', async () => {
  await write('x.privtest')
  await mkdir(at('y.privtest'))
  expect(await canWriteInDir(folder)).toBe(true)
  expect(await readdir(folder)).toEqual(['y.privtest'])
  expect(await canWriteInDir(at('none'))).toBe(false)
})

test('simultaneous checks of one folder do not disturb each other', async () => {
  const checks = await Promise.all(Array.from({ length: 20 }, () => canWriteInDirs([folder, folder])))
  expect(checks.every((check) => check.success && check.results.length === 2)).toBe(true)
})

test('missing folders are created at once, and an unwritable one is given up after six checks', async () => {
  const waits: number[] = []
  const clock: Clock = {
    now: Date.now,
    after(ms, run) {
      waits.push(ms)
      const timer = setImmediate(run)
      return () => clearImmediate(timer)
    },
  }
  expect(await ensureAndAddWritePrivilege([at('a/b'), at('c')], clock)).toBe(true)
  expect(waits).toEqual([])

  await write('file')
  expect(await ensureAndAddWritePrivilege([at('file/inside')], clock)).toBe(false)
  expect(waits).toEqual([500, 0, 500, 8000, 500, 8000, 500, 8000, 500, 8000])
})

const importLeftovers = (storageDir = at('new')) =>
  ImportProgramDataHelper.import(at('old'), storageDir, at('home'))

test('data of an earlier version is moved only as a whole and never overwrites anything', async () => {
  await write('old/appdata/nbctlmp', 'old')
  await write('old/selfUpdaterBin/installer.exe', 'old')
  if (hasLinks) await symlink('installer.exe', at('old/selfUpdaterBin/link'))
  await write('new/appdata/nbctlmp', 'new')
  await importLeftovers()
  expect(await readFile(at('new/appdata/nbctlmp'), 'utf8')).toBe('new')
  expect(await readFile(at('new/selfUpdaterBin/installer.exe'), 'utf8')).toBe('old')
  if (hasLinks) expect(await readFile(at('new/selfUpdaterBin/link'), 'utf8')).toBe('old')
  expect(await readdir(at('old'))).toEqual(['appdata'])
  expect((await readdir(at('new'))).toSorted()).toEqual(['appdata', 'selfUpdaterBin'])
})

test('data of an earlier version is merged into existing folders', async () => {
  await write('old/appdata/download-manager/dbcontrol.json', 'old')
  await write('old/appdata/nbctlmp', 'the same')
  await write('new/appdata/nbctlmp', 'the same')
  await write('new/appdata/download-manager/dbdirectory.json', 'new')
  await importLeftovers()
  expect(await readdir(at('old'))).toEqual([])
  expect((await readdir(at('new/appdata/download-manager'))).toSorted()).toEqual([
    'dbcontrol.json',
    'dbdirectory.json',
  ])
})

test('other users of the machine cannot choose which programs the hub runs or where it keeps its data', async () => {
  await write('old/appdata/androidDir.json', JSON.stringify({ path: at('theirs') }))
  await write('old/appdata/nbctlmp', 'the hub')
  await write('theirs/dbcontrol.json')
  if (hasLinks) await symlink(at('theirs'), at('old/appdata/config'))
  const move = JSON.stringify({ path: at('mine'), movedFrom: at('theirs') })
  await write('old/appdata/download-manager/dbLocalCacheDirectory.json', move)
  await importLeftovers()
  expect((await readdir(at('new/appdata'))).toSorted()).toEqual(['download-manager', 'nbctlmp'])
  expect(await readdir(at('new/appdata/download-manager'))).toEqual([])

  await write('old/appdata/xboxsetting', JSON.stringify({ path: at('theirs') }))
  if (hasLinks) await symlink('xboxsetting', at('old/appdata/AndroidDir.JSON'))
  await write('old/appdata/xsxdefault', 'the hub')
  // Windows would run this file in place of the command shell that holds the lock.
  await write('old/appdata/.lock/cmd.exe', 'theirs')
  await write('new/appdata/.lock/lockfile')
  await importLeftovers()
  const names = ['.lock', 'download-manager', 'nbctlmp', 'xboxsetting', 'xsxdefault']
  expect((await readdir(at('new/appdata'))).toSorted()).toEqual(names)
  expect(await readdir(at('new/appdata/.lock'))).toEqual(['lockfile'])
  expect(await readdir(at('old'))).toEqual([])
  expect(await readdir(at('theirs'))).toEqual(['dbcontrol.json'])
})

test.each([
  ["the member's own folder", 'home/Android/Sdk', ['androidDir.json']],
  ["another member's folder", 'theirs/Sdk', []],
  ['the imported data', 'home/Kelvo Hub/app-storage/appdata/Sdk', []],
])(
  'the setting for an Android SDK is imported only if the member owns the SDK: %s',
  async (_, sdk, expected) => {
    await write('old/appdata/androidDir.json', JSON.stringify({ path: at(sdk) }))
    await mkdir(at('home/Kelvo Hub/app-storage/appdata'), { recursive: true })
    await importLeftovers(at('home/Kelvo Hub/app-storage'))
    expect(await readdir(at('home/Kelvo Hub/app-storage/appdata'))).toEqual(expected)
  },
)

test('an interrupted copy is repeated from the beginning', async () => {
  await write('old/appdata/nbctlmp', 'whole')
  await write('new/appdata.import/nbctlmp', 'wh')
  await importLeftovers()
  expect(await readdir(at('new'))).toEqual(['appdata'])
  expect(await readFile(at('new/appdata/nbctlmp'), 'utf8')).toBe('whole')
})

test('data that an earlier hub kept for the whole machine is there from the first start', async () => {
  const programData = at('ProgramData')
  const directories = {
    map: [{ path: path.join(programData, 'games') }],
    default: path.join(programData, 'apps'),
  }
  await write('ProgramData/Kelvo Hub/appdata/download-manager/dbdirectory.json', JSON.stringify(directories))
  const hub = await startTestHub({ platform: 'win32', env: { ProgramData: programData } })
  onTestFinished(hub.stop)
  const ownBuilds = path.join(hub.hub.userDataDir, 'builds')
  const { getDefaultDirectory, getDirectoryList } = DownloadInstallationDirectoriesChannels
  expect(await hub.page.ask(getDefaultDirectory, null)).toBe(ownBuilds)
  expect(await hub.page.ask(getDirectoryList, null)).toContainEqual({ path: path.join(ownBuilds, 'games') })
})

const builds = 'C:\\Users\\me\\builds'
test.each([
  ['C:\\ProgramData', 'C:\\ProgramData\\Kelvo Hub\\apps', builds],
  ['C:\\ProgramData', 'C:\\ProgramData\\Games', `${builds}\\Games`],
  ['C:\\ProgramData', 'c:\\programdata\\Games', `${builds}\\Games`],
  ['C:\\ProgramData', 'C:\\ProgramDataOld\\Games', 'C:\\ProgramDataOld\\Games'],
  ['/usr/local/lib', '/usr/local/library/x', '/usr/local/library/x'],
  ['/usr/local/lib', '/Users/me/Games', '/Users/me/Games'],
])('with the machine root %s the registered folder %s becomes %s', (machineRoot, registered, expected) => {
  const isDefault = expected === builds
  const relocated = relocate(
    { map: isDefault ? [] : [{ path: registered }], default: isDefault ? registered : 'D:\\mine' },
    { machineRoot, defaultDir: builds },
  )
  expect(isDefault ? relocated.default : relocated.map[0]?.path).toBe(expected)
})

test.each([
  ['null', 'null'],
  ['a record without map', '{"default":"/var/lib/x"}'],
  ['cut off', '{"map":[],"defau'],
  ['empty', ''],
])('an installation-folders file stays as it is if its content is %s', async (_what, content) => {
  await write('db.json', content)
  const relocation = { machineRoot: '/var/lib', defaultDir: '/home/me/builds' }
  await ImportProgramDataHelper.updateDbDirectory(at('db.json'), relocation)
  expect(await readFile(at('db.json'), 'utf8')).toBe(content)
})

test('an installation-folders file in the older binary form is rewritten as JSON', async () => {
  await writeFile(at('db.json'), serialize({ map: [{ path: '/var/lib/games' }], default: '/var/lib/hub' }))
  const relocation = { machineRoot: '/var/lib', defaultDir: '/home/me/builds' }
  await ImportProgramDataHelper.updateDbDirectory(at('db.json'), relocation)
  expect(await readFile(at('db.json'), 'utf8')).toBe(
    '{"map":[{"path":"/home/me/builds/games"}],"default":"/home/me/builds"}',
  )
})

test.skipIf(isWindows)('opening folders to all users never follows a link', async () => {
  await write('secret', 'x')
  await write('shared/inner/file')
  await chmod(at('secret'), 0o600)
  await symlink(at('secret'), at('shared/inner/link'))
  await symlink(folder, at('shared/up'))
  const mode = async (name: string) => (await stat(at(name))).mode & 0o777
  const folderMode = await mode('.')

  await ensureAppDataWritable([at('shared'), at('made/new')], 'linux')

  expect(await Promise.all(['shared', 'shared/inner', 'shared/inner/file', 'made/new'].map(mode))).toEqual(
    Array.from({ length: 4 }, () => 0o777),
  )
  expect(await mode('secret')).toBe(0o600)
  expect(await mode('.')).toBe(folderMode)
})

test.runIf(hasLinks)(
  'unfinished writes are removed, but no file of the maker’s tool or behind a link',
  async () => {
    const hub = await startTestHub()
    const persist = path.join(hub.hub.userDataDir, 'persist')
    await write('elsewhere/report.12345678.tmp')
    await symlink(at('elsewhere'), path.join(persist, 'link'))
    await writeFile(path.join(persist, 'setting.12345678.tmp'), '')
    const updates = path.join(hub.hub.userDataDir, 'app-storage', 'selfUpdaterBin')
    await writeFile(path.join(updates, 'latest.json.12345678.tmp'), '')
    const cache = path.join(hub.hub.userDataDir, 'app-storage', 'local-cache')
    await mkdir(cache, { recursive: true })
    await writeFile(path.join(cache, 'block.12345678.tmp'), '')
    // Following these two links would never end.
    for (const name of ['loop', 'second-loop']) await symlink('.', path.join(persist, name))
    await hub.restart()
    expect(await readdir(at('elsewhere'))).toEqual(['report.12345678.tmp'])
    expect((await readdir(persist)).toSorted()).toEqual(['link', 'loop', 'second-loop', 'setting'])
    expect(await readdir(updates)).toEqual([])
    expect(await readdir(cache)).toEqual(['block.12345678.tmp'])
    await hub.stop()
  },
)

test('the machine root depends on the system', () => {
  // A copy of the environment may have the name in capitals.
  const env = { PROGRAMDATA: 'C:\\ProgramData' }
  const roots = (['win32', 'linux', 'darwin', 'freebsd'] as const).map((platform) =>
    getProgramDataDir({ platform, env }),
  )
  expect(roots).toEqual(['C:\\ProgramData', '/var/lib', '/usr/local/lib', null])
})
