import { expect, test } from 'vitest'

import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import { findManifestFault } from './manifest-check.ts'

const file = (path: string, { checksum = 'a', filesize = 1, blockSize = 1 } = {}) => ({
  path,
  checksum,
  filesize,
  zsyncFile: { blockSize } as Parameters<typeof findManifestFault>[1][0]['zsyncFile'],
})
const other = { checksum: 'b' }

const lists: [string, ReturnType<typeof file>[], NodePlatform[]][] = [
  [
    'two spellings of a path and different contents',
    [file('a.bin'), file('./a.bin', other)],
    ['linux', 'win32', 'darwin'],
  ],
  ['two spellings of a path and the same content', [file('a.bin'), file('data/../a.bin')], []],
  [
    'a path in two letter cases and different contents',
    [file('Data/A'), file('data/a', other)],
    ['win32', 'darwin'],
  ],
  ['a path that is both a file and a folder', [file('x/y/z'), file('x')], ['linux', 'win32', 'darwin']],
  ['a file that is a folder in another letter case', [file('X'), file('x/y')], ['win32', 'darwin']],
  ['names that only have the same beginning', [file('x'), file('x-/y'), file('x.y')], []],
  ['the name __proto__', [file('__proto__')], ['linux', 'win32', 'darwin']],
  ['a question mark in a name', [file('data/why?.txt')], ['win32']],
  ['a colon in a name', [file('logs/12:30.txt')], ['win32']],
  ['a line break in a name', [file('two\nlines')], ['win32']],
  ['an umlaut that some tool has garbled', [file('Men\u00C3\u009C.pak')], []],
  ['a size that is no safe integer', [file('a', { filesize: 2 ** 53 })], ['linux', 'win32', 'darwin']],
  [
    'files that are too large for any disk',
    [file('a', { filesize: 2 ** 47 }), file('b')],
    ['linux', 'win32', 'darwin'],
  ],
  ['a negative size', [file('a', { filesize: -1 })], ['linux', 'win32', 'darwin']],
  ['a block size that is no integer', [file('a', { blockSize: 0.5 })], ['linux', 'win32', 'darwin']],
]

test.each(lists)(
  'a manifest with %s is refused on the systems that cannot install it',
  async (_, files, refusedOn) => {
    for (const platform of ['linux', 'win32', 'darwin'] as const) {
      const fault = await findManifestFault('/game', files, platform)
      expect([platform, fault !== null]).toEqual([platform, refusedOn.includes(platform)])
    }
  },
)
