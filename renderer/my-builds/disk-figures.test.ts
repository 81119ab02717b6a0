import { expect, test } from 'vitest'

import { describeDisks } from './disk-figures.ts'

const disk = (diskPath: string) => ({ [diskPath]: { diskPath, size: 100, free: 40 } })

/** For each disk: its name, and the bytes of builds, cache and other files. */
function measure(disks: string[], folders: string[], cacheFolder: string) {
  const usage = Object.assign({}, ...disks.map(disk))
  const builds = folders.map((folder) => ({ folder, bytes: 10 }))
  return describeDisks(usage, builds, { folder: cacheFolder, bytes: 5 }).map((figures) => [
    figures.name,
    figures.buildBytes,
    figures.cacheBytes,
    figures.otherBytes,
  ])
}

test('each folder counts towards the disk that holds it', () => {
  expect(measure(['C:', 'D:'], ['C:\\Builds\\a', 'D:\\b', 'D:\\c'], 'C:\\Cache')).toEqual([
    ['C:', 10, 5, 45],
    ['D:', 20, null, 40],
  ])
  // One disk is mounted below another, and one folder only has a similar name.
  expect(
    measure(
      ['/', '/Volumes/Games'],
      ['/Users/ada/a', '/Volumes/Games/b', '/Volumes/Games 2/c'],
      '/Volumes/Games',
    ),
  ).toEqual([
    ['/', 20, null, 40],
    ['/Volumes/Games', 10, 5, 45],
  ])
})

test('builds that are still downloading can add up to more than the used space', () => {
  const many = Array.from({ length: 8 }, (_, index) => `C:\\${index}`)
  expect(measure(['C:'], many, 'D:\\Cache')).toEqual([['C:', 80, null, -20]])
})
