/*
 * Checks both kinds of lock against real files in a temporary folder that is new for each test.
 * The renewal of the time-based lock waits on a manual clock, so its seconds pass only when a test
 * advances them, while the file work takes real time. Several tests take the lock, disturb its
 * file, let one renewal run and then count the breaches.
 */
import { chmod, mkdir, mkdtemp, readdir, readFile, rm, rmdir, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { manualClock } from '../../../test/clock.ts'
import { prepareDiskTroubles } from '../../../test/harness/killable-hub/disk-troubles.ts'
import { isWindows } from '../../../test/test-platform.ts'
import { attemptLockApplication } from './machine-lock.ts'
import { makeLockHandleTimeBased } from './time-based-lock.ts'
import { makeLockHandleWindowsWithPause } from './windows-lock.ts'

let folder: string
let lockFilePath: string
const clock = manualClock()
beforeEach(async () => {
  folder = await mkdtemp(path.join(os.tmpdir(), 'hub-lock-'))
  lockFilePath = path.join(folder, 'lockfile')
})
afterEach(() => rm(folder, { recursive: true }))

/**
 * All handles of a test share one lock file, so two of them act like two hubs. The count is
 * returned as a function because a plain number would stay at 0.
 */
const makeHandle = () => {
  const handle = makeLockHandleTimeBased({ lockFilePath, clock })
  let breaches = 0
  handle.events.subscribe('breached', () => (breaches += 1))
  return { ...handle, breaches: () => breaches }
}

/** Lets the holder renew its lock once, until it waits again. */
async function passSecond(): Promise<void> {
  await clock.advance(1000)
  // Advancing the clock ends the wait, but the check and the rewrite of the file finish later.
  // They are done once the holder's next wait is pending. A losing handle starts no renewal, so
  // the count is 1 even among many.
  await expect.poll(clock.pending, { interval: 1 }).toBe(1)
}

const FREE = 'Right'
const TAKEN = 'Left'

// The table is built while the file loads, so its times fit only if no earlier test has advanced
// the shared clock. An entry counts while 0 to 2,000 ms are left: 1,500 is taken, -1 has expired,
// and 7,200,000 is further ahead than a holder writes.
test.each([
  ['missing', null, FREE],
  ['empty', '', FREE],
  ['without a holder', `:${clock.now() + 1500}`, FREE],
  ['without an expiry', 'someone', FREE],
  ['with the expiry 0', 'someone:0', FREE],
  ['with an expiry that is no number', 'someone:soon', FREE],
  ['expired', `someone:${clock.now() - 1}`, FREE],
  ['written before the clock was set back', `someone:${clock.now() + 7_200_000}`, FREE],
  ['held for another 1,500 ms', `someone:${clock.now() + 1500}`, TAKEN],
  ['held, with a third part', `someone:${clock.now() + 1500}:x`, TAKEN],
])('the lock is free unless its file names a current holder: %s', async (_what, text, expected) => {
  if (text !== null) await writeFile(lockFilePath, text)
  const handle = makeHandle()
  expect((await handle.initiateLock())._tag).toBe(expected)
  const now = await readFile(lockFilePath, 'utf8')
  if (expected === TAKEN) expect(now).toBe(text)
  else expect(now).toMatch(new RegExp(`^[0-9a-f-]{36}:${clock.now() + 2000}$`))
  await handle.unlock()
})

test.each([
  ['a free lock', null],
  ['an expired lock', 'someone:1'],
])('of many hubs that try at once, only one gets %s', async (_what, text) => {
  if (text) await writeFile(lockFilePath, text)
  const handles = Array.from({ length: 12 }, makeHandle)
  const results = await Promise.all(handles.map((handle) => handle.initiateLock()))
  // Without a file, the first link succeeds and the others find a valid entry. An expired file can
  // be replaced by several hubs, so each reads back after a pause whose entry came last.
  expect(results.filter((result) => result._tag === FREE)).toHaveLength(1)
  const winner = handles[results.findIndex((result) => result._tag === FREE)]!
  await passSecond()
  await passSecond()
  expect(winner.breaches()).toBe(0)
  expect(await readdir(folder)).toEqual(['lockfile'])
  await winner.unlock()
  expect(await readdir(folder)).toEqual([])
})

test('a lock that another process takes or deletes is reported and taken back at each renewal', async () => {
  const handle = makeHandle()
  await handle.initiateLock()
  await passSecond()
  await passSecond()
  expect(handle.breaches()).toBe(0)
  await rm(lockFilePath)
  // The renewal reports the missing file first and then puts the entry back by a rename, as there
  // is nothing to write over.
  await passSecond()
  expect(handle.breaches()).toBe(1)
  await writeFile(lockFilePath, `someone:${clock.now() + 2000}`)
  await passSecond()
  expect(handle.breaches()).toBe(2)
  await passSecond()
  expect(handle.breaches()).toBe(2)
  await handle.unlock()
  expect(clock.pending()).toBe(0)
})

test('a lock file that cannot be read for a moment does not count as lost', async () => {
  const handle = makeHandle()
  await handle.initiateLock()
  await rm(lockFilePath)
  // Reading a folder as a file fails, but not with ENOENT, the one error that counts as a loss.
  await mkdir(lockFilePath)
  await passSecond()
  expect(handle.breaches()).toBe(0)
  await rmdir(lockFilePath)
  await handle.unlock()
})

test('a full disk without room for the lock does not prevent the hub from starting', async () => {
  const disk = await prepareDiskTroubles()
  await writeFile(lockFilePath, 'someone:1')
  disk.refuse({ folder, changes: 1, code: 'ENOSPC' })
  const handle = makeHandle()
  expect((await handle.initiateLock())._tag).toBe(FREE)
  expect(await readdir(folder)).toEqual([])
  await passSecond()
  // This holder has not managed to write an entry yet, so the missing file is no breach. The same
  // renewal then creates it.
  expect(handle.breaches()).toBe(0)
  expect(await readdir(folder)).toEqual(['lockfile'])
  await handle.unlock()
})

/** Replaces the command shell of Windows, where a file can be opened for appending only once. */
const COMMAND_SHELL = `#!/bin/sh
echo "$*" > command-line
mkdir held 2>/dev/null || exit 1
trap 'rmdir held; exit 143' TERM
echo 'Press any key' >&2
read key
rmdir held`

test.skipIf(isWindows)('data on a server is locked without a command shell', async () => {
  const onServer = `/${lockFilePath}`
  const paths = {
    getMachineLockDirPath: () => path.dirname(onServer),
    getMachineLockFilePath: () => onServer,
  }
  const lock = await attemptLockApplication({ paths, platform: 'win32', clock })
  // Tells the two kinds apart: the time-based lock writes an entry, while the shell's lock file
  // would be empty.
  expect(await readFile(lockFilePath, 'utf8')).not.toBe('')
  await lock?.unlock()
})

test.skipIf(isWindows)('on Windows a command shell holds the lock while its input stays open', async () => {
  await writeFile(path.join(folder, 'cmd'), COMMAND_SHELL)
  await chmod(path.join(folder, 'cmd'), 0o755)
  const { PATH } = process.env
  const { error } = console
  process.env['PATH'] = `${folder}:${PATH}`
  const printed: unknown[] = []
  console.error = (...values: unknown[]) => void printed.push(...values)
  try {
    const holder = makeLockHandleWindowsWithPause({ lockFilePath })
    let breaches = 0
    holder.events.subscribe('breached', () => (breaches += 1))
    expect((await holder.initiateLock())._tag).toBe(FREE)
    await expect.poll(() => readdir(folder)).toContain('held')
    expect(await readFile(path.join(folder, 'command-line'), 'utf8')).toBe('/c ( >&2 pause ) >> lockfile\n')
    expect((await makeLockHandleWindowsWithPause({ lockFilePath }).initiateLock())._tag).toBe(TAKEN)
    await holder.unlock()
    // The killed script ends with code 143, which would count as a breach if unlocking did not
    // drop the subscribers first.
    expect(breaches).toBe(0)
    expect(await readdir(folder)).toEqual(['cmd', 'command-line'])
    expect(printed).toContain('LockError:')
  } finally {
    console.error = error
    process.env['PATH'] = PATH
  }
})
