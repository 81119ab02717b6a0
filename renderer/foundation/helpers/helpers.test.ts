/*
 * Checks the shared helpers for speeds, addresses, debouncing and disk space. Fake timers drive
 * the debounce, and a fake page shell answers or rejects the disk queries that would otherwise
 * cross the IPC bridge.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import { installPageShell } from '../testing/page-shell.ts'
import {
  cleanURL,
  convertToBps,
  debounce,
  getDriveFreeSpace,
  getDynamicBaseUrl,
  isSufficientDiskSpace,
  nameDrive,
} from './helpers.ts'
import type { SendDiagnostic } from './helpers.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// The units are binary: 2 MB/s is 2 × 1024², and 1 Mbps is 1024² / 8. An unknown unit leaves the
// value unchanged.
test.each([
  [2, 'MB/s', 2_097_152],
  [8, 'bps', 1],
  [1, 'Mbps', 131_072],
  [5, 'furlongs', 5],
])('%d %s are %d bytes a second', (value, unit, bytes) => expect(convertToBps(value, unit)).toBe(bytes))

test('a share link is the same whether or not the address ends in a slash', () => {
  const links = ['https://a.test/base', 'https://a.test/base/'].map(getDynamicBaseUrl)
  expect(links).toEqual(Array(2).fill('https://a.test/base/join-shared-channel'))
})

test.each([
  ['a//b///c', 'a/b/c'],
  ['https://a.test//b', 'https://a.test/b'],
  ['https:///a', 'https://a'],
])('the address %s becomes %s', (url, clean) => expect(cleanURL(url)).toBe(clean))

// The second call comes 1 ms before the default delay of 700 ms ends and starts it anew, so the
// function runs at 699 + 700 ms and "c" is dropped.
test('a search runs once, with the latest text', () => {
  const run = vi.fn()
  const search = debounce(run)
  search('c')
  vi.advanceTimersByTime(699)
  search('comet')
  vi.advanceTimersByTime(699)
  expect(run).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(run.mock.calls).toEqual([['comet']])
})

test.each([
  ['D:/games', 'D:'],
  ['/Volumes/Work disk/games', 'Work disk'],
  ['/home/ada/games', '/'],
])('the folder %s is on drive %s', (folder, drive) => expect(nameDrive(folder)).toBe(drive))

describe('free space', () => {
  const failWith = (message: string) => installPageShell({ invoke: () => Promise.reject(new Error(message)) })

  // The comparison is strict: 100 free bytes do not suffice for a build of 100.
  test('must be larger than the build', async () => {
    installPageShell({ invoke: () => Promise.resolve({ diskPath: 'C:', free: 100, size: 200 }) })
    const ask = (appSize: number) => isSufficientDiskSpace({ dirPath: 'C:/games', appSize })
    expect(await ask(99)).toEqual({ isSufficient: true, freeSpace: 100 })
    expect(await ask(100)).toEqual({ isSufficient: false, freeSpace: 100 })
  })

  test.each([
    ['of an unlisted drive is unknown, and not reported', 'NoMatchError: //server/share', []],
    [
      'that cannot be read is unknown, and reported to support',
      'EIO',
      [
        {
          outputName: 'getDriveFreeSpaceError',
          additionalData: expect.stringContaining('EIO'),
          withTracert: false,
        },
      ],
    ],
  ])('%s', async (_, message, diagnostics) => {
    const { sent } = failWith(message)
    // The report itself fails here, which must not keep the caller from getting its null.
    const sendDiagnostic = vi.fn<SendDiagnostic>(() => Promise.reject(new Error('offline')))
    expect(await getDriveFreeSpace('D:/', sendDiagnostic)).toBeNull()
    expect(sendDiagnostic.mock.calls.flat()).toEqual(diagnostics)
    // Unknown space counts as sufficient, so that an unreadable drive does not block an
    // installation.
    expect(await isSufficientDiskSpace({ dirPath: 'D:/', appSize: 99 })).toMatchObject({ isSufficient: true })
    // Each of the two queries is logged once, including a failure that is expected and not
    // reported to support.
    expect(sent).toHaveLength(2)
  })
})
