import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { serialize } from 'node:v8'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { list, number, record, text } from '../../shared/core/codec.ts'
import type { TypeOf } from '../../shared/core/codec.ts'
import { manualClock } from '../../test/clock.ts'
import { prepareDiskTroubles } from '../../test/harness/killable-hub/disk-troubles.ts'
import { makeControlKeyedStore } from './control-keyed-store.ts'
import { bindToStorage } from './list-file.ts'
import { makeRecordStore } from './record-store.ts'
import { loadImpl, syncImpl } from './single-file.ts'
import { makeStoreFile } from './store-file.ts'

const NoteCodec = record({ id: text, size: number })
type Note = TypeOf<typeof NoteCodec>

const disk = await prepareDiskTroubles()

let folder = ''
const main = () => path.join(folder, 'notes')
const backup = () => path.join(folder, 'notes.bak')
const readNotes = async (file: string): Promise<Note[]> => JSON.parse(await readFile(file, 'utf8')) as Note[]

beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'stores-'))
})
afterEach(() => rm(folder, { recursive: true, force: true }))

test('a record store refuses an existing key, keeps the order and emits only real changes', () => {
  const store = makeRecordStore<Note, 'id'>('id')
  const changes: string[] = []
  store.events.subscribe('change', ({ id }) => changes.push(id))
  store.import([{ id: 'a', size: 1 }])
  expect(store.add({ id: 'b', size: 1 })).toBe(true)
  expect(store.add({ id: 'b', size: 2 })).toBe(false)
  expect(store.update({ id: 'a', size: 3 })).toEqual({ id: 'a', size: 3 })
  expect(store.update({ id: 'a', size: undefined })).toEqual({ id: 'a', size: 3 })
  expect(store.update({ id: 'c', size: 3 })).toBeNull()
  expect(store.remove('c')).toBeNull()
  expect(store.getAll()).toEqual([
    { id: 'a', size: 3 },
    { id: 'b', size: 1 },
  ])
  expect(changes).toEqual(['b', 'a', 'a'])
})

test('a control-keyed store replaces a record in its place and emits all records', () => {
  const store = makeControlKeyedStore(
    (report: { controlId: string }, known: { controlId: string; times: number } | null) => ({
      ...report,
      times: (known?.times ?? 0) + 1,
    }),
  )
  const announced: number[][] = []
  store.events.subscribe('change', (records) => announced.push(records.map(({ times }) => times)))
  for (const controlId of ['a', 'b', 'a']) store.addOrUpdate({ controlId })
  store.syncDirectory()
  expect(announced).toEqual([[1], [1, 1], [2, 1], [2, 1]])
})

test.each<[string, string | null, string | null, string[] | null]>([
  ['an empty list is a list', '[]', '[{"id":"b","size":1}]', []],
  ['a torn main file', '[{"id":"a"', '[{"id":"b","size":1}]', ['b']],
  ['one bad record spoils the file', '[{"id":"a","size":1},{"id":"x"}]', '[{"id":"b","size":1}]', ['b']],
  ['a missing main file', null, '[{"id":"b","size":1}]', ['b']],
  ['nothing usable', '{}', '', null],
])('a list file is used as a whole or not at all: %s', async (_case, mainText, backupText, expected) => {
  if (mainText !== null) await writeFile(main(), mainText)
  if (backupText !== null) await writeFile(backup(), backupText)
  const loaded = await makeStoreFile(list(NoteCodec), { main, backup }).load()
  expect(loaded?.map(({ id }) => id) ?? null).toEqual(expected)
})

test('several changes during a write cause only one more write, with the newest content, to both files', async () => {
  const store = makeRecordStore<Note, 'id'>('id')
  const storage = await bindToStorage(store, NoteCodec, { main, backup })
  expect(await readdir(folder)).toEqual([])
  for (let size = 0; size < 10; size++) store.add({ id: `note ${size}`, size })
  await storage.settled()
  expect(await readFile(main(), 'utf8')).toBe(JSON.stringify(store.getAll(), null, 2))
  expect(await readNotes(backup())).toEqual(store.getAll())
})

test('a failed save is retried, and then includes later changes', async () => {
  const clock = manualClock()
  const store = makeRecordStore<Note, 'id'>('id')
  const storage = await bindToStorage(store, NoteCodec, { main, backup }, clock)
  await mkdir(main())
  store.add({ id: 'a', size: 1 })
  let isSettled = false
  void storage.settled().then(() => (isSettled = true))
  // On Windows another program might hold the file, so the hub retries for a moment.
  while (!isSettled) await clock.advance(50)
  expect([clock.pending(), await readNotes(backup())]).toEqual([1, store.getAll()])
  await rm(main(), { recursive: true })
  await clock.advance(5000)
  await storage.settled()
  expect([clock.pending(), await readNotes(main())]).toEqual([0, store.getAll()])
})

test('on a full disk the backup makes room for the newest content, unless it is the only good copy', async () => {
  const saveNext = async (refusedChanges: number) => {
    const storage = makeStoreFile(list(NoteCodec), { main, backup }, manualClock())
    const notes = (await storage.load())!
    disk.refuse({ folder, changes: refusedChanges, code: 'ENOSPC' })
    storage.save([...notes, { id: 'next', size: 1 }])
    await storage.settled()
    disk.refuse({ folder: '', changes: 0, code: '' })
  }
  for (const file of [main(), backup()]) await writeFile(file, '[]')
  await saveNext(1)
  expect([await readNotes(main()), await readNotes(backup())]).toMatchObject([
    [{ id: 'next' }],
    [{ id: 'next' }],
  ])

  await writeFile(main(), '[{"id":')
  await saveNext(Infinity)
  expect(await readNotes(backup())).toMatchObject([{ id: 'next' }])
})

test("a file that couldn't be read at the start is renamed before the first save", async () => {
  const newer = '[{"id":"a","size":{"bytes":1}}]'
  for (const file of [main(), backup()]) await writeFile(file, newer)
  await writeFile(`${main()}.aside`, 'of last year')
  const store = makeRecordStore<Note, 'id'>('id')
  const storage = await bindToStorage(store, NoteCodec, { main, backup })
  expect(await readFile(main(), 'utf8')).toBe(newer)
  for (const id of ['b', 'c']) {
    store.add({ id, size: 1 })
    await storage.settled()
  }
  const texts = (await readdir(folder)).map(async (name) => [
    name,
    await readFile(path.join(folder, name), 'utf8'),
  ])
  const now = JSON.stringify(store.getAll(), null, 2)
  expect(Object.fromEntries(await Promise.all(texts))).toEqual({
    notes: now,
    'notes.aside': 'of last year',
    'notes.aside-2': newer,
    'notes.bak': now,
    'notes.bak.aside': newer,
  })
})

test.each([
  ['', 'emptyFile'],
  ['{"id":', 'formatError'],
  ['{"id":"a"}', 'decodeError'],
])('loading a single file with the content %j fails with %s', async (content, type) => {
  await writeFile(main(), content)
  const { value, error } = await loadImpl(main(), NoteCodec)
  expect([value, error?.load]).toEqual([null, { sign: 'DMLoadError', data: type }])
})

test('a missing file is no error, the old binary format is readable, and saving creates folders', async () => {
  expect(await loadImpl(main(), NoteCodec)).toEqual({ value: null, error: null })
  await writeFile(main(), serialize({ id: 'old', size: 1 }))
  expect((await loadImpl(main(), NoteCodec)).value).toEqual({ id: 'old', size: 1 })

  const file = path.join(folder, 'new', 'note')
  const saves = [1, 2, 3].map((size) => syncImpl(file, { id: 'a', size }))
  expect(await Promise.all(saves)).toEqual(saves.map(() => ({ value: null, error: null })))
  expect(await readFile(file, 'utf8')).toBe('{"id":"a","size":3}')
  expect((await syncImpl(path.join(file, 'below'), {})).error?.load.data).toBe('notFile')
  expect(await readdir(path.dirname(file))).toEqual(['note'])
})
