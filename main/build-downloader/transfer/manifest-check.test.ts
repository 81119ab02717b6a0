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
  ['two spellings with two contents', [file('a.bin'), file('./a.bin', other)], ['linux', 'win32', 'darwin']],
  ['two spellings of one content', [file('a.bin'), file('data/../a.bin')], []],
  ['two cases with two contents', [file('Data/A'), file('data/a', other)], ['win32', 'darwin']],
  ['a file that is a folder as well', [file('x/y/z'), file('x')], ['linux', 'win32', 'darwin']],
  ['a file that is a folder in another case', [file('X'), file('x/y')], ['win32', 'darwin']],
  ['names that only begin alike', [file('x'), file('x-/y'), file('x.y')], []],
  ['a name that records cannot hold', [file('__proto__')], ['linux', 'win32', 'darwin']],
  ['a question in a name', [file('data/why?.txt')], ['win32']],
  ['a time in a name', [file('logs/12:30.txt')], ['win32']],
  ['two lines in a name', [file('two\nlines')], ['win32']],
  ['an umlaut that some tool has garbled', [file('Men\u00C3\u009C.pak')], []],
  ['a size beyond counting', [file('a', { filesize: 2 ** 53 })], ['linux', 'win32', 'darwin']],
  [
    'files for which no disk is large enough',
    [file('a', { filesize: 2 ** 47 }), file('b')],
    ['linux', 'win32', 'darwin'],
  ],
  ['a size below nothing', [file('a', { filesize: -1 })], ['linux', 'win32', 'darwin']],
  ['half a block', [file('a', { blockSize: 0.5 })], ['linux', 'win32', 'darwin']],
]

test.each(lists)(
  'a manifest with %s is refused exactly where it cannot be installed',
  async (_, files, refusedOn) => {
    for (const platform of ['linux', 'win32', 'darwin'] as const) {
      const fault = await findManifestFault('/game', files, platform)
      expect([platform, fault !== null]).toEqual([platform, refusedOn.includes(platform)])
    }
  },
)
