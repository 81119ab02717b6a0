import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { isLeft, isRight } from '../../../shared/core/result.ts'
import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import type { Progress } from '../../../shared/installers/progress.ts'
import { manualClock } from '../../../test/clock.ts'
import { ControlBindingMapHelper } from './control-binding-map.ts'
import { readControlMapAtStart, saveControlMap } from './control-map.ts'
import { ControlReferenceMapHelper } from './control-reference-map.ts'
import { DownloadHelperLogMapHelper } from './helper-log.ts'
import { makeLaunchArgumentManager } from './launch-arguments.ts'
import { DownloadManagerPathsHelper, resolveControlBackupPath, resolveControlPath } from './paths.ts'
import type { DownloaderPaths } from './paths.ts'
import { makeProgressCache } from './progress-cache.ts'

let folder = ''
let paths: DownloaderPaths

beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'downloader-'))
  paths = DownloadManagerPathsHelper.make({
    getAppDataDir: () => folder,
    getUserDataBuildDir: () => path.join(folder, 'builds'),
  })
  await mkdir(paths.getDownloadManagerDataDir())
})
afterEach(() => rm(folder, { recursive: true, force: true }))

test('bindings are found by plain values, and a build is bound once', () => {
  const map = ControlBindingMapHelper.make()
  const base = { type: 'buildinfo' }
  expect(map.add({ controlId: '1', criteria: { gameId: 'comet', buildId: 'b1', base } })).toBe(true)
  expect(map.add({ controlId: '2', criteria: { gameId: 'comet', buildId: 'b1' } })).toBe(false)
  // Criteria with a record match nothing, so only the control id can stand in the way.
  expect(map.add({ controlId: '2', criteria: { gameId: 'comet', buildId: 'b1', base } })).toBe(true)
  const found = (criteria: Record<string, unknown>) =>
    map.listByCriteria(criteria).map(({ controlId }) => controlId)
  expect([found({}), found({ buildId: 'b1' }), found({ buildId: 1 }), found({ base })]).toEqual([
    ['1', '2'],
    ['1', '2'],
    [],
    [],
  ])
  expect(map.getByControlIds(['2', 'x', '1']).map(({ controlId }) => controlId)).toEqual(['1', '2'])
  map.events.subscribe('change', () => expect.unreachable())
  map.removeAll()
  expect(map.getAll()).toEqual([])
})

test('references are found by track, oldest first, and by the control of now and before', () => {
  const map = ControlReferenceMapHelper.make()
  const reference = (id: string, controlId: string, old: string | null): ControlReference => ({
    id,
    controlId,
    old: { controlId: old },
    referenceUsage: { type: 'track', trackId: 't' },
  })
  map.add(reference('a', '1', null))
  map.add({ ...reference('b', '2', '1'), referenceUsage: { type: 'individual-build', buildId: 't' } })
  map.add(reference('c', '3', null))
  const ids = (references: ControlReference[]) => references.map(({ id }) => id)
  expect(ids(map.getByControlId('1'))).toEqual(['a', 'b'])
  expect(ids(map.getDuplicateByTrackId('t'))).toEqual(['a', 'c'])
  expect(map.getByTrackId('t')?.id).toBe('a')
  map.update({ id: 'a', old: { controlId: '9' } })
  expect(map.getAll()[0]).toEqual(reference('a', '1', '9'))
})

test('the helper log keeps the first details and the newest status', () => {
  const clock = manualClock(0)
  const log = DownloadHelperLogMapHelper.make(clock)
  log.addOrUpdate({ controlId: '1', status: 'DOWNLOADING', gameId: 'comet' })
  log.addOrUpdate({ controlId: '1', status: 'PAUSE', gameId: 'other', directory: '/games' })
  expect(log.getByControlId('1')).toMatchObject({
    status: 'PAUSE',
    gameId: 'comet',
    directory: '/games',
    trackName: '',
    datetime: '1970-01-01T00:00:00.000Z',
  })
})

test('a launch argument has one label for each game, and a game keeps its empty list', async () => {
  const file = path.join(folder, 'arguments.json')
  const manager = makeLaunchArgumentManager(file)
  const windowed = { label: 'Windowed', argument: '-w', platformId: 1 }
  expect(isRight(manager.addNewLaunchArgument({ gameId: 'comet', ...windowed }))).toBe(true)
  expect(isRight(manager.addNewLaunchArgument({ gameId: 'comet', ...windowed }))).toBe(false)
  expect(isRight(manager.addNewLaunchArgument({ gameId: 'comet', ...windowed, label: 'windowed' }))).toBe(
    true,
  )
  expect(isRight(manager.addNewLaunchArgument({ gameId: 'other', ...windowed }))).toBe(true)
  expect(manager.removeLaunchArgument({ gameId: 'other', label: 'Windowed' })).toEqual([])
  await manager.syncLaunchArgument()
  expect(JSON.parse(await readFile(file, 'utf8'))).toEqual({
    map: { comet: [windowed, { ...windowed, label: 'windowed' }], other: [] },
  })
  const twice = { map: { comet: [windowed, { ...windowed, argument: '-windowed' }] } }
  await writeFile(file, JSON.stringify(twice))
  await manager.loadFromStorage()
  expect(manager.getLaunchArgumentListByGameId('comet')).toEqual([{ ...windowed, argument: '-windowed' }])
})

const one = JSON.stringify({ map: { a: { controlId: 'a', appDirectory: '/games/a' } } })

test.each<[string, string | null, string | null, string[] | 'DMInitError', string | null]>([
  ['good', one, null, ['a'], one],
  ['damaged, with a good twin', '{"map":', one, ['a'], '{"map":'],
  ['empty, without a twin', '', null, [], null],
  ['missing, with a good twin', null, one, [], null],
  ['damaged, without a twin', '{"map":', '[]', 'DMInitError', '{"map":'],
])('the control map at the start: %s', async (_case, main, backup, expected, mainAfter) => {
  if (main !== null) await writeFile(resolveControlPath(paths), main)
  if (backup !== null) await writeFile(resolveControlBackupPath(paths), backup)
  let isWithoutBindings = false
  const started = await readControlMapAtStart({ paths, dropBindings: () => (isWithoutBindings = true) })
  expect(isLeft(started) ? started.left.load.sign : Object.keys(started.right.map)).toEqual(expected)
  expect(isWithoutBindings).toBe(main === '')
  expect(await readFile(resolveControlPath(paths), 'utf8').catch(() => null)).toBe(mainAfter)
})

test('a control map that cannot be saved does not spoil its twin', async () => {
  await writeFile(resolveControlBackupPath(paths), one)
  await mkdir(resolveControlPath(paths))
  const { error } = await saveControlMap(paths, { map: {} })
  expect(error?.load.sign).toBe('DMSyncError')
  expect(await readFile(resolveControlBackupPath(paths), 'utf8')).toBe(one)
})

const progress = (appVersion: string): Progress => ({
  status: 'installing',
  buildId: 'b',
  appVersion,
  obsoleteFiles: {},
  files: {},
})

function startCache() {
  const clock = manualClock()
  const cache = makeProgressCache({ clock })
  const control = { controlId: 'a', appDirectory: folder }
  const file = path.join(folder, 'a.progress')
  const versionOnDisk = async () => (JSON.parse(await readFile(file, 'utf8')) as Progress).appVersion
  return { clock, cache, control, file, versionOnDisk }
}

test('a progress file is written at once, and then once for all that came in five seconds', async () => {
  const { clock, cache, control, file, versionOnDisk } = startCache()
  await cache.sync(control, progress('1'))
  for (const version of ['2', '3', '4']) void cache.sync(control, progress(version))
  await clock.advance(4999)
  expect(await versionOnDisk()).toBe('1')
  await clock.advance(1)
  await expect.poll(versionOnDisk).toBe('4')
  void cache.sync(control, progress('5'))
  await cache.hardSync(control, progress('6'))
  expect(await versionOnDisk()).toBe('6')
  // Nothing is left to write, so a file that went with its drive does not come back.
  await rm(file)
  await clock.advance(10_000)
  await expect(readFile(file)).rejects.toThrow('ENOENT')
})

test('a failed write frees the slot', async () => {
  const { cache, control, file, versionOnDisk } = startCache()
  await mkdir(file)
  expect((await cache.sync(control, progress('1'))).error?.load.sign).toBe('DMSyncError')
  await rm(file, { recursive: true })
  await cache.sync(control, progress('2'))
  expect(await versionOnDisk()).toBe('2')
})

test('a file that trails the record never replaces it, one that somebody else changed does', async () => {
  const { clock, cache, control, file, versionOnDisk } = startCache()
  await writeFile(file, JSON.stringify(progress('from disk')))
  expect(cache.loadImmediate(control)).toBeNull()
  await cache.hardSync(control, progress('1'))
  void cache.sync(control, progress('2'))
  void cache.sync(control, progress('3'))
  cache.loadImmediate(control)
  await clock.advance(100)
  expect(cache.loadImmediate(control)?.appVersion).toBe('3')
  await cache.endWrites(control)
  expect(await versionOnDisk()).toBe('3')

  await writeFile(file, JSON.stringify(progress('copied over')))
  await expect.poll(() => cache.loadImmediate(control)?.appVersion).toBe('copied over')
})

test('an unreadable record is remembered until it can be read again', async () => {
  const { cache, control, file } = startCache()
  await writeFile(file, '{"files":{}}')
  expect(await cache.load(control)).toBeNull()
  expect(cache.lastLoadErrorMap.get('a')?.load.data).toBe('decodeError')
  await writeFile(file, JSON.stringify({ ...progress('1'), additionalExternalData: { action: 'update' } }))
  expect(await cache.loadAdditionalData(control)).toEqual({ action: 'update' })
  expect(cache.lastLoadErrorMap.size).toBe(0)
})

test('once its writes have ended, a removed file does not come back', async () => {
  const { clock, cache, control, file } = startCache()
  await cache.sync(control, progress('1'))
  void cache.sync(control, progress('2'))
  await cache.endWrites(control)
  await rm(file)
  cache.clear(control)
  await clock.advance(10_000)
  await expect(readFile(file)).rejects.toThrow('ENOENT')
})
