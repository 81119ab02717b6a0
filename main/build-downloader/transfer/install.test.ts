import { mkdir, readFile, rm, stat, truncate, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, describe, expect, test } from 'vitest'

import { changed, concat, generated, inserted, readAll, slice } from '../../../studio/content/content.ts'
import { makeInstallFixture } from './install-fixture.ts'
import type { InstallFixture } from './install-fixture.ts'

let host: InstallFixture
beforeEach(async () => {
  host = await makeInstallFixture()
})
afterEach(() => host.close())

const KB = 1024
const game = () => host.studio.world.game('Comet')

describe('a clean install', () => {
  test('brings every file, whatever its size, and leaves nothing else', async () => {
    const files = {
      'game.exe': 'play',
      'data/a.pak': 300 * KB + 5,
      'data/deep/b.pak': 64 * KB,
      'data/empty': 0,
    }
    const build = game().build({ files })
    const run = await host.install(build)
    expect(run.errors).toEqual([])
    expect(await host.differences(build)).toEqual([])
    expect(await host.filesOnDisk()).toEqual(Object.keys(files).toSorted())
    expect(run.isFinished).toBe(true)
    expect([...run.phases]).toEqual(['downloading', 'committing'])
    expect((await host.storedProgress()).status).toBe('installed')
  })
})
