/*
 * Saves, loads and removes named states through the channels of a test hub's page, and compares
 * the answers with the files in the hub's `persist` folder. The first tests cover keys and
 * complete writes. The later ones are mainly about the key `setting`: its secrets must not be
 * readable on disk, and a start has to cope with whatever the file contains. For that they put a
 * text on disk, restart the hub and load the value again.
 */
import { existsSync } from 'node:fs'
import { chmod, mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { LoadError, StateManagerChannels } from '../../../shared/frame/named-states.ts'
import { DEFAULT_APP_SETTING } from '../../../shared/frame/settings.ts'
import { startTestHub } from '../../../test/harness/hub.ts'
import type { TestHub, TestHubOptions } from '../../../test/harness/hub.ts'
import { stateManager } from './named-states.ts'
import { setUpdatedDefaultDownloadDir } from './settings-at-start.ts'

let hub: TestHub
beforeEach(async () => {
  hub = await startTestHub()
})
afterEach(() => hub.stop())

/**
 * Computes the path at each call, since every test has another hub. Without names it is the folder
 * itself.
 */
const fileOf = (...names: string[]) => path.join(hub.hub.userDataDir, 'persist', ...names)
const save = (key: string[], data: string) =>
  hub.page.ask(StateManagerChannels.savePersistentNamedStateAsync, { key, data })
const load = (key: string[]) => hub.page.ask(StateManagerChannels.loadPersistentNamedState, { key })
const remove = (key: string[]) => hub.page.ask(StateManagerChannels.removePersistentNamedState, { key })
/**
 * The data tells a missing value, with 'ENOENT', from one that exists but cannot be read, with
 * null.
 */
const failure = (sign: string, data: unknown = null) => ({ left: { load: { sign, data } } })

test.each([
  [['../setting-x'], 'setting-x'],
  [['/a ', '', 'b'], 'a/b'],
  [['TXCloudAccountStorageServiceV2', 'user', 'space'], 'TXCloudAccountStorageServiceV2/user/space'],
])('the value of the key %j is stored in the file %s', async (key, file) => {
  expect(await save(key, 'x')).toMatchObject({ right: true })
  expect(await readFile(fileOf(file), 'utf8')).toBe('x')
  expect(await load(key)).toMatchObject({ right: 'x' })
  expect(await remove(key)).toMatchObject({ right: null })
  expect(await load(key)).toMatchObject(failure('LoadError', 'ENOENT'))
})

// One bad part rejects the whole key, even beside a usable one such as "persist-x". Compare "/a "
// above, which is cleaned to "a", with " /etc", which is refused.
test.each([
  [[]],
  [['', ' ']],
  [['..']],
  [['..', 'persist-x']],
  [['a', '..']],
  [[' /etc']],
  [['....//', '..', 'x']],
])('the key %j is rejected', async (key) => {
  expect(await save(key, 'x')).toMatchObject(failure('EmptyKeyError'))
  expect(await load(key)).toMatchObject(failure('EmptyKeyError'))
  expect(await remove(key)).toMatchObject(failure('EmptyKeyError'))
})

test('after overlapping saves of a key the last text is stored completely, and an empty text is a value', async () => {
  const texts = Array.from({ length: 10 }, (_, at) => String(at).repeat(50_000))
  await Promise.all(texts.map((text) => save(['k'], text)))
  expect(await load(['k'])).toMatchObject({ right: texts.at(-1) })
  await save(['k'], '')
  expect(await load(['k'])).toMatchObject({ right: '' })
  // No helper file of the ten saves may remain beside the value.
  expect((await readdir(fileOf())).filter((name) => name.startsWith('k'))).toEqual(['k'])
})

test('a hub that ends during a save leaves the old value or the new one', async () => {
  await save(['k'], 'old')
  const lengths = new Set<number>()
  let isSaved = false
  const saved = save(['k'], 'x'.repeat(5_000_000)).finally(() => (isSaved = true))
  // Reads the file again and again during the save, as a hub that ended at that moment would leave
  // it. Only the 3 characters of "old" or all 5,000,000 new ones may appear, and a file missing
  // for an instant would make the read throw.
  while (!isSaved) lengths.add((await readFile(fileOf('k'))).length)
  await saved
  expect([...lengths].filter((length) => length !== 3 && length !== 5_000_000)).toEqual([])
})

test('saving a value that cannot be written fails', async () => {
  // A folder in the place of the file makes the write fail.
  await mkdir(fileOf('k'), { recursive: true })
  expect(await save(['k'], 'x')).toMatchObject(failure('WriteError'))
})

/**
 * Each confidential value contains the word "secret", so one search of the stored text finds any
 * that was left readable. The name does not, and has to stay plain.
 */
const server = {
  id: '1',
  name: 'Tickets',
  transportType: 'http' as const,
  isEnabled: true,
  serverUrl: 'https://tickets.example/mcp?key=address-secret',
  arguments: '--token argument-secret',
  envVars: 'KEY=env-secret',
  headers: [{ key: 'Authorization', value: 'header-secret' }],
}
const setting = JSON.stringify({ ...DEFAULT_APP_SETTING, cardSize: 'mini', mcpServers: [server] })

/**
 * Null leaves the file as the test has prepared it. A text is written past the running hub, so
 * only the start that follows deals with it. The result is the parsed settings, or the failure
 * itself.
 */
async function restartWith(stored: string | null, options: TestHubOptions = {}) {
  await mkdir(fileOf(), { recursive: true })
  if (stored !== null) await writeFile(fileOf('setting'), stored)
  await hub.restart(options)
  const loaded = await load(['setting'])
  return loaded._tag === 'Right' ? JSON.parse(loaded.right) : loaded
}

test('the secrets of MCP servers are protected on disk and come back after a restart', async () => {
  await save(['setting'], setting)
  const onDisk = await readFile(fileOf('setting'), 'utf8')
  expect(onDisk).not.toMatch(/secret/)
  expect(JSON.parse(onDisk)).toMatchObject({ cardSize: 'mini', mcpServers: [{ name: 'Tickets' }] })
  expect(await restartWith(null)).toEqual(JSON.parse(setting))
})

test('plain secrets of an earlier version can be read, and are protected from the first start on', async () => {
  expect(await restartWith(setting)).toEqual(JSON.parse(setting))
  // The test has saved nothing itself, so the start must have rewritten the file.
  expect(await readFile(fileOf('setting'), 'utf8')).not.toMatch(/secret/)
})

test('without protected storage secrets are kept only in memory', async () => {
  hub.shell.abilities.hasProtectedStorage = false
  await save(['setting'], setting)
  expect(await readFile(fileOf('setting'), 'utf8')).not.toMatch(/secret/)
  // The file no longer has the secrets, so the full text can only come from the running hub's
  // memory.
  expect(await load(['setting'])).toMatchObject({ right: setting })
})

test('secrets that cannot be decrypted for a while survive a save', async () => {
  await save(['setting'], setting)
  hub.shell.abilities.hasProtectedStorage = false
  const sealed = await load(['setting'])
  if (sealed._tag === 'Left') throw new Error('not loaded')
  // Saves exactly what the page received while decryption was impossible. The secrets must come
  // through this round trip, or changing any setting at such a time would lose them.
  await save(['setting'], sealed.right)
  hub.shell.abilities.hasProtectedStorage = true
  expect(await load(['setting'])).toMatchObject({ right: setting })
})

/**
 * Settings without two of the fields. The last row expects only the flag to be added, as false,
 * while the list of servers stays absent.
 */
const { mcpServers: _servers, isDefaultDownloadDirUpdated: _flag, ...older } = DEFAULT_APP_SETTING
test.each([
  ['missing', null, DEFAULT_APP_SETTING],
  ['empty', '', DEFAULT_APP_SETTING],
  ['cut off', setting.slice(0, 80), DEFAULT_APP_SETTING],
  [
    'of a member whose list of folders is gone',
    JSON.stringify({ ...DEFAULT_APP_SETTING, isDefaultDownloadDirUpdated: true }),
    DEFAULT_APP_SETTING,
  ],
  ['of an older version', JSON.stringify(older), { ...older, isDefaultDownloadDirUpdated: false }],
])('settings that are %s get the missing defaults', async (_what, stored, expected) => {
  // The hub may already have stored settings, and a restart with null would keep them.
  if (stored === null) await remove(['setting'])
  expect(await restartWith(stored)).toEqual(expected)
})

test('settings that another version wrote are kept beside the defaults, with their secrets protected', async () => {
  // Still valid JSON, but with a card size that the settings do not accept, unlike the text cut
  // off after 80 characters above.
  const unusable = setting.replace('"mini"', '"huge"')
  expect(await restartWith(unusable)).toEqual(DEFAULT_APP_SETTING)
  expect(await load(['setting.unusable'])).toMatchObject({ right: unusable })
  expect(await readFile(fileOf('setting.unusable'), 'utf8')).not.toMatch(/secret/)
})

test('settings that cannot be read at the moment are not replaced', async () => {
  // Not even an administrator can read a folder as if it were a file.
  await hub.page.ask(StateManagerChannels.removePersistentNamedState, { key: ['setting'] })
  // The inner folder serves as a mark: if the start removed or replaced what it could not read, it
  // would be gone.
  await mkdir(fileOf('setting/kept'), { recursive: true })
  await chmod(fileOf('setting'), 0o700)
  await hub.restart()
  expect(await load(['setting'])).toMatchObject(failure('LoadError'))
  expect(existsSync(fileOf('setting/kept'))).toBe(true)
})

test('a start that finds the settings locked for a moment does not overwrite them', async () => {
  const saved: unknown[] = []
  await setUpdatedDefaultDownloadDir({
    stateManager: {
      ...hub.hub.use(stateManager),
      loadPersistentNamedState: () => Promise.resolve(left(LoadError.make(null))),
      // Records the state and reports success, so an unwanted save shows up in the list instead of
      // as an error.
      savePersistentNamedStateAsync: (state) => Promise.resolve(right((saved.push(state), true))),
    },
    directoryPath: hub.folder,
  })
  expect(saved).toEqual([])
})

test.each([
  ['{}', failure('LoadError', 'ENOENT')],
  ['{"track":"-x"}', { right: '{"track":"-x"}' }],
])('launch arguments in the older form are removed only if they are empty: %s', async (stored, expected) => {
  const key = ['track-local-launch-args']
  await save(key, stored)
  // The clean-up belongs to the start, so the saved value has to go through one before it is
  // loaded.
  await hub.restart()
  expect(await load(key)).toMatchObject(expected)
})
