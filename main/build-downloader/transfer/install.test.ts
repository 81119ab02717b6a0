import { readFileSync, rmSync } from 'node:fs'
import { mkdir, readFile, rename, rm, stat, truncate, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { afterEach, beforeEach, describe, expect, test } from 'vitest'

import { changed, concat, generated, inserted, readAll, slice } from '../../../studio/content/content.ts'
import type { Content } from '../../../studio/content/content.ts'
import type { Fault } from '../../../studio/http/faults.ts'
import type { SampleBuild } from '../../../studio/studio.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { DAY_MS } from '../../../shared/core/clock.ts'
import { right } from '../../../shared/core/result.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import { loadDataSource, syncDataSource, syncManifest, syncProgress } from '../stores/control-files.ts'
import { VerificationController, verify } from '../verify/verify.ts'
import { lastChangeOf } from './checksums.ts'
import { makeBuildInfoDifferBinding } from './differ.ts'
import type { BuildInfoDifferBinding } from './differ.ts'
import { hurriedClock } from '../../../test/clock.ts'
import { makeInstallFixture } from './testing/install-fixture.ts'
import type { InstallFixture } from './testing/install-fixture.ts'
import type { Run } from './testing/test-runs.ts'

const KB = 1024
const BLOBS = 'GET /storage/builds/*'

let host: InstallFixture
beforeEach(async () => {
  host = await makeInstallFixture()
})
afterEach(() => host.close())

const game = () => host.studio.world.game('Comet')
const blobRequests = (method = 'GET') =>
  host.studio.requests.filter(
    (request) => request.method === method && request.path.startsWith('/storage/builds/'),
  )
const stopAfterBytes = (bytes: number) => (run: Run) => {
  run.controller.subscribe('sync', ({ progress }) => {
    const blocks = Object.values(progress.files).flatMap((file) => Object.values(file.blocks))
    const written = blocks.reduce((sum, block) => sum + (block.writtenBytes ?? 0), 0)
    if (written >= bytes && run.controller.isActive()) run.controller.stop()
  })
}

describe('a clean install', () => {
  test('installs files of every size and creates no others', async () => {
    const files = {
      'game.exe': 'play',
      'data/a.pak': 300 * KB + 5,
      'data/deep/b.pak': 64 * KB,
      'data/empty': 0,
    }
    const build = game().build({ files })
    const run = await host.install(build)
    expect(run.told).toEqual([])
    expect(await host.differences(build)).toEqual([])
    expect(await host.filesOnDisk()).toEqual(Object.keys(files).toSorted())
    expect(run.isFinished).toBe(true)
    expect([...run.phases]).toEqual(['downloading', 'committing'])
    expect((await host.storedProgress()).status).toBe('installed')
    expect([blobRequests('GET').length, blobRequests('HEAD').length]).toEqual([3, 3])
  })

  test.each<[string, Fault, number]>([
    ['a lost connection', { drop: true }, 2],
    ['a body that is cut off', { cutAfterBytes: 100_000 }, 2],
    ['more bytes than were asked for', { surplusBytes: 70_000 }, 1],
    ['a server that fails', { status: 503, body: 'x'.repeat(500_000) }, 3],
    ['an address that has expired', { status: 403 }, 2],
    ['a network that wants a sign-in first', { status: 200, body: '<html>Welcome to our hotel</html>' }, 2],
  ])('survives %s', async (_, fault, times) => {
    host.studio.faults.next(BLOBS, fault, times)
    host.studio.faults.next('HEAD /storage/builds/*', { status: 404, body: 'short' })
    const build = game().build({ files: { 'a.pak': 400 * KB, 'b.pak': 10 } })
    const run = await host.install(build)
    expect(run.told).toEqual([])
    expect(run.isFinished).toBe(true)
    expect(await host.differences(build)).toEqual([])
    // The log must contain no signed addresses, because anybody could download the files with them.
    expect(JSON.stringify(run.log)).not.toMatch(/\?(?!\[Redacted\])/)
  })

  test('requests another address when the content store refuses one', async () => {
    host.studio.faults.next(BLOBS, { status: 403 })
    expect((await host.install(game().build({ files: { 'a.pak': 10 } }))).isFinished).toBe(true)
    const asked = host.studio.requests.filter(({ path }) => path.endsWith('/blocks/urls'))
    expect(asked).toHaveLength(2)
  })

  test.each([403, 404])(
    'reports a store that answers %i for a minute, and keeps retrying',
    async (status) => {
      host.studio.faults.next(BLOBS, { status }, 65)
      const run = await host.install(
        game().build({ files: { 'a.pak': 10 } }),
        'CLEANINSTALL',
        ({ controller }) => {
          controller.params.clock = hurriedClock(1000)
        },
      )
      expect(run.told).toEqual(['PatchErrorSecureURLMissing'])
      expect(run.isFinished).toBe(true)
    },
  )

  test('waits a second before each new attempt when a server fails', async () => {
    host.studio.faults.next(BLOBS, { status: 503 }, 3)
    const waits: number[] = []
    await host.install(game().build({ files: { 'a.pak': 10 } }), 'CLEANINSTALL', ({ controller }) => {
      const { clock } = controller.params
      const after: typeof clock.after = (ms, work) => {
        waits.push(ms)
        return clock.after(ms, work)
      }
      controller.params.clock = { ...clock, after }
    })
    expect(waits.filter((ms) => ms === 1000)).toHaveLength(3)
  })

  test('does not limit the speed of downloads from the local network', async () => {
    let heldBytes = 0
    const take = (bytes: number) => void (heldBytes += bytes)
    await host.install(game().build({ files: { 'a.pak': 100 * KB } }), 'CLEANINSTALL', ({ controller }) => {
      const state = { speedLimit: 1, throttleGroup: { bytesPerSecond: 1000, take } }
      controller.params.speedLimitState = { ...controller.params.speedLimitState, state }
    })
    expect(heldBytes).toBe(0)
  })

  test('requests only the bytes that are still missing', async () => {
    host.studio.faults.next(BLOBS, { cutAfterBytes: 100_000 })
    await host.install(game().build({ files: { 'a.pak': 400 * KB } }))
    const ranges = blobRequests().map(({ headers }) => headers.range)
    expect(ranges).toEqual(['bytes=0-409599', 'bytes=100000-409599'])
  })

  test('downloads a file with wrong bytes once more as a whole', async () => {
    host.studio.faults.next(BLOBS, { corrupt: true })
    const build = game().build({ files: { 'a.pak': 100 * KB } })
    expect((await host.install(build)).isFinished).toBe(true)
    expect(await host.differences(build)).toEqual([])
  })

  test('marks a build whose bytes are wrong as broken, never as installed', async () => {
    host.studio.faults.every(BLOBS, { corrupt: true })
    const run = await host.install(game().build({ files: { 'a.pak': 100 * KB } }))
    expect(run.told).toEqual(['CommitErrorUnknown'])
    expect(run.isFinished).toBe(false)
    expect((await host.storedProgress()).status).toBe('broken')
  })

  test('marks the build as broken if one of its files is too short in the content store', async () => {
    host.studio.faults.every(BLOBS, { status: 416 })
    host.studio.faults.every('HEAD /storage/builds/*', { status: 200, body: '' })
    const run = await host.install(game().build({ files: { 'a.pak': 100 * KB } }))
    expect([run.told, run.isFinished]).toEqual([['CommitErrorUnknown'], false])
    expect((await host.storedProgress()).status).toBe('broken')
  })

  test('marks the build as broken if another program removes a file at the end', async () => {
    const build = game().build({ files: { 'a.pak': 100 * KB, 'b.exe': 'play' } })
    const run = await host.install(build, 'CLEANINSTALL', ({ controller }) =>
      // The file is downloaded once more and then removed again.
      controller.subscribe('sync', () => rmSync(host.pathOf('b.exe'), { force: true })),
    )
    // On a busy machine the file may be removed even before its bytes arrive, which adds earlier errors.
    expect([run.told.at(-1), run.isFinished]).toEqual(['CommitErrorUnknown', false])
    expect((await host.storedProgress()).status).toBe('broken')
  })

  test('downloads through the blocks cache of the local network', async () => {
    const build = game().build({ files: { 'a.pak': 100 * KB } })
    await host.install(build, 'CLEANINSTALL', ({ controller }) => {
      controller.localBlocksCacheAddresses = new Set([host.studio.blocksCacheUrl])
    })
    expect(blobRequests()).toEqual([])
    expect(await host.differences(build)).toEqual([])
  })

  test('downloads a file from the content store itself if the blocks cache has wrong bytes', async () => {
    host.studio.faults.every('GET /blocks-cache/*', { corrupt: true })
    const build = game().build({ files: { 'a.pak': 100 * KB } })
    const run = await host.install(build, 'CLEANINSTALL', ({ controller }) => {
      controller.localBlocksCacheAddresses = new Set([host.studio.blocksCacheUrl])
    })
    expect([run.told, run.isFinished]).toEqual([[], true])
    expect(await host.differences(build)).toEqual([])
  })

  test('reserves no more disk space than the build needs, whatever length the store reports', async () => {
    const build = game().build({ files: { 'a.pak': 100 * KB } })
    const head = async () => ({ status: 200, headers: { 'content-length': String(2 ** 60) } })
    const run = await host.install(build, 'CLEANINSTALL', ({ controller: { params } }) => {
      params.blockFetcher = { ...params.blockFetcher, head }
    })
    expect([run.told, run.isFinished]).toEqual([[], true])
    expect(await host.differences(build)).toEqual([])
  })

  test('removes the previous build, but no other files', async () => {
    await host.install(game().build({ files: { 'old.pak': 'old', 'game.exe': 'old' } }))
    await writeFile(host.pathOf('my.save'), 'mine')
    const next = game().build({ files: { 'game.exe': 'new' } })
    await host.install(next)
    expect(await host.differences(next)).toEqual([])
    expect(await host.filesOnDisk()).toEqual(['game.exe', 'my.save'])
  })

  test('that is interrupted while it removes the old build leaves it marked as broken', async () => {
    await host.install(game().build({ files: { 'a.pak': 'old', 'game.exe': 'old' } }))
    const next = game().build({ files: { 'a.pak': 'new' } })
    await host.install(next, 'CLEANINSTALL', ({ controller }) =>
      controller.subscribe('sync', () => controller.stop()),
    )
    expect(await host.filesOnDisk()).toEqual(['game.exe'])
    expect((await host.storedProgress()).status).toBe('broken')
  })

  test('rejects a manifest of version 1 before removing anything', async () => {
    const build = game().build({ files: { 'game.exe': 'play' } })
    await host.install(build)
    const old = game().build({ files: { 'game.exe': 'old' }, content: { manifestForm: 1 } })
    await expect(host.install(old)).rejects.toThrow('unsupported')
    expect(await host.differences(build)).toEqual([])
    expect((await host.storedProgress()).status).toBe('installed')
  })
})

describe('paths outside the folder of the build', () => {
  test.each(['../outside.txt', '/tmp/kelvo-outside.txt', 'data/../../outside.txt', '.', 'a\0b'])(
    'a manifest with the file %j is rejected as a whole',
    async (file) => {
      const build = game().build({ files: { 'game.exe': 'play', [file]: 'evil' } })
      const run = await host.install(build)
      expect(run.told).toEqual(['InstallInitUnknownError'])
      await expect(stat(host.control.appDirectory)).rejects.toThrow()
      await expect(stat(host.pathOf('../outside.txt'))).rejects.toThrow()
    },
  )

  test('obsolete files are removed only inside the folder, and only if the new build does not have them', async () => {
    await host.install(game().build({ files: { 'Data/Old.txt': 'a', 'Data/Kept.txt': 'kept' } }))
    await writeFile(host.pathOf('../outside.txt'), 'mine')
    const next = game().build({
      files: { 'Data/Kept.txt': 'kept' },
      content: { obsoleteFiles: ['../outside.txt', 'Data', 'Data/Kept.txt'] },
    })
    const run = await host.install(next, 'LOCALDIFFCACHE')
    expect(run.isFinished).toBe(true)
    expect(await host.filesOnDisk()).toEqual(['Data/Kept.txt'])
    expect(await readFile(host.pathOf('../outside.txt'), 'utf8')).toBe('mine')
  })

  test('a stored record with a path outside the folder is not used', async () => {
    const build = game().build({ files: { 'a.pak': 400 * KB } })
    await host.install(build, 'CLEANINSTALL', stopAfterBytes(1))
    const progress = await host.storedProgress()
    progress.files['a.pak']!.tempFileName = '../outside.txt'
    await syncProgress(host.control, progress)
    const run = await host.resume(build)
    expect([run.isFinished, (await host.storedProgress()).status]).toEqual([false, 'broken'])
  })
})

test('an update continues without a differ that hangs, and soon stops starting it', async () => {
  const names = Array.from({ length: 5 }, (_, at) => `${at}.pak`)
  const filesOf = (letter: string) => Object.fromEntries(names.map((name) => [name, letter.repeat(1000)]))
  await host.install(game().build({ files: filesOf('a') }))
  const build = game().build({ files: filesOf('b') })
  let runs = 0
  const stubborn = 'process.on("SIGTERM", () => {}); setInterval(() => {}, 1000)'
  const cloneDiffer = () => {
    runs += 1
    // Slow enough for the program to start before its time is over.
    return makeBuildInfoDifferBinding([process.execPath, '-e', stubborn], hurriedClock(500))
  }
  const run = await host.install(build, 'LOCALDIFFCACHE', ({ controller: { params } }) => {
    params.libsBindingsStore = { cloneDiffer }
  })
  expect([run.told, run.isFinished, runs]).toEqual([[], true, 3])
  expect(await host.differences(build)).toEqual([])
})

describe('an interrupted install', () => {
  test('continues where it was stopped', async () => {
    const build = game().build({ files: { 'a.pak': 3000 * KB, 'b.pak': 3000 * KB, 'c.pak': 10 } })
    const first = await host.install(build, 'CLEANINSTALL', stopAfterBytes(1000 * KB))
    expect([first.told, first.isFinished]).toEqual([[], false])
    expect((await host.storedProgress()).status).toBe('installing')
    const before = blobRequests().length
    const second = await host.resume(build)
    expect(second.isFinished).toBe(true)
    expect(await host.differences(build)).toEqual([])
    // On a slow disk, the first file may have been written completely before the stop, and nothing of the second.
    const fetched = blobRequests()
      .slice(before)
      .map(({ headers }) => headers.range!.match(/\d+/g)!.map(Number))
      .reduce((sum, [first = 0, last = 0]) => sum + last - first + 1, 0)
    expect(fetched).toBeLessThan(6000 * KB)
  })

  test('downloads again what has been lost on disk since', async () => {
    const build = game().build({ files: { 'a.pak': 100 * KB, 'b.pak': 100 * KB, 'c.pak': 3000 * KB } })
    await host.install(build, 'CLEANINSTALL', stopAfterBytes(1000 * KB))
    await truncate(host.pathOf('a.pak'), 0)
    await truncate(host.pathOf('a.pak'), 100 * KB)
    await rm(host.pathOf('b.pak'))
    const run = await host.resume(build)
    expect([run.told, run.isFinished]).toEqual([[], true])
    expect(await host.differences(build)).toEqual([])
  })

  test('reads a finished file again if it was changed after its check', async () => {
    const build = game().build({ files: { 'a.pak': 100 * KB, 'z.pak': 3000 * KB } })
    await host.install(build, 'CLEANINSTALL', stopAfterBytes(1000 * KB))
    const progress = await host.storedProgress()
    const file = progress.files['a.pak']!
    file.rightSinceMs = 1
    for (const block of Object.values(file.blocks))
      Object.assign(block, { written: true, writtenBytes: 100 * KB })
    await syncProgress(host.control, progress)
    await writeFile(host.pathOf('a.pak'), 'x'.repeat(100 * KB))
    expect((await host.resume(build)).isFinished).toBe(true)
    expect(await host.differences(build)).toEqual([])
  })

  test('is marked as broken if its data source is missing', async () => {
    const build = game().build({ files: { 'a.pak': 3000 * KB } })
    await host.install(build, 'CLEANINSTALL', stopAfterBytes(1000 * KB))
    await rm(host.pathOf('control-1.datasource'))
    const run = await host.resume(build)
    expect([run.isFinished, run.controller.progress?.status]).toEqual([false, 'broken'])
  })

  test('downloads nothing if its data source lacks a file, and can be repaired', async () => {
    const build = game().build({ files: { 'a.pak': 100 * KB, 'b.pak': 3000 * KB } })
    await host.install(build, 'CLEANINSTALL', stopAfterBytes(1))
    const { value } = await loadDataSource(host.control)
    await syncDataSource(host.control, { ...value!, files: value!.files.slice(1) })
    host.studio.requests.length = 0
    const run = await host.resume(build)
    expect([run.told, run.isFinished, blobRequests()]).toEqual([['PatchErrorUnknown'], false, []])
    expect((await host.storedProgress()).status).toBe('broken')
  })

  test('of an older version of the hub starts from the beginning', async () => {
    await host.install(game().build({ files: { 'same.pak': 'same' } }))
    const build = game().build({ files: { 'a.pak': 300 * KB, 'b.pak': 200 * KB, 'same.pak': 'same' } })
    await host.install(build, 'LOCALDIFFCACHE', stopAfterBytes(1))
    const { v: _v, ...eager } = (await host.storedProgress()) as { v?: string } & Awaited<
      ReturnType<typeof host.storedProgress>
    >
    await syncProgress(host.control, eager)
    const run = await host.resume(build)
    expect(run.isFinished).toBe(true)
    expect([...run.phases]).toContain('reconstructing')
    expect(await host.differences(build)).toEqual([])
    expect(await host.filesOnDisk()).toEqual(['a.pak', 'b.pak', 'same.pak'])
  })
})

describe('a repair or an update', () => {
  const MB = KB * KB
  const old = generated('old', 2 * MB + 77)
  const wholeFile = { startBlock: 0, endBlock: 32, blockSize: 65_536 }

  const versions: [string, Content, { isStaged: boolean; fetchedAtMost: number }][] = [
    [
      'a few changed bytes',
      changed(old, { at: 500_000, bytes: 10 }),
      { isStaged: false, fetchedAtMost: 65_536 },
    ],
    ['a shorter file', slice(old, 0, MB), { isStaged: false, fetchedAtMost: 0 }],
    ['a longer file', concat(old, generated('more', MB)), { isStaged: false, fetchedAtMost: MB + 65_536 }],
    ['inserted bytes', inserted(old, { at: 500_000, bytes: 9 }), { isStaged: true, fetchedAtMost: 140_000 }],
    [
      'parts that changed places',
      concat(slice(old, MB), slice(old, 0, MB)),
      { isStaged: true, fetchedAtMost: 200_000 },
    ],
    ['an empty file', generated('', 0), { isStaged: false, fetchedAtMost: 0 }],
  ]

  const fetchedBytes = () =>
    blobRequests()
      .map(({ headers }) => /bytes=(\d+)-(\d+)/.exec(headers.range ?? 'bytes=0--1') ?? ['', 0, -1])
      .reduce((sum, [, start, end]) => sum + Number(end) - Number(start) + 1, 0)

  test.each(versions)('reuses what is on disk: %s', async (_, content, { isStaged, fetchedAtMost }) => {
    await host.install(game().build({ files: { 'data/a.pak': old, 'same.pak': 'same' } }))
    await writeFile(host.pathOf('my.save'), 'mine')
    host.studio.requests.length = 0
    const next = game().build({ files: { 'data/a.pak': content, 'same.pak': 'same' } })
    const run = await host.install(next, 'LOCALDIFFCACHE')
    expect([run.told, run.isFinished]).toEqual([[], true])
    expect(await host.differences(next)).toEqual([])
    expect(await host.filesOnDisk()).toEqual(['data/a.pak', 'my.save', 'same.pak'])
    expect(run.phases.has('reconstructing')).toBe(isStaged)
    expect(fetchedBytes()).toBeLessThanOrEqual(fetchedAtMost)
  })

  const damage = (file: string) =>
    writeFile(host.pathOf(file), readAll(changed(old, { at: 500_000, bytes: 10 })))

  /** Returns the record as a verification would have left it `ageMs` ago. */
  async function verifyInstalled(
    build: SampleBuild,
    { controller }: Run,
    ageMs = 0,
  ): Promise<ProgressRecord> {
    const { checksums, clock } = controller.params
    const { control } = host
    const manifest = await host.manifestOf(build)
    const verification = { controller: new VerificationController(), control, manifest, checksums }
    const { progress } = await verify(verification)
    const verifiedMs = clock.now() - ageMs
    return Object.assign(controller.progress!, { v: undefined, ...progress, verifiedMs }) as ProgressRecord
  }

  test('reads only those files again that a verification found wrong or that were changed since', async () => {
    const build = game().build({ files: { 'wrong.pak': old, 'right.pak': old, 'changed since.pak': old } })
    const installed = await host.install(build)
    const { checksums } = installed.controller.params
    await damage('wrong.pak')
    await verifyInstalled(build, installed)
    await damage('changed since.pak')

    const read: string[] = []
    const run = await host.install(build, 'LOCALDIFFCACHE', ({ controller }) => {
      const digest: typeof checksums.digest = (file, options) => {
        read.push(path.basename(file))
        return checksums.digest(file, options)
      }
      controller.params.checksums = { ...checksums, digest }
    })
    expect([run.told, run.isFinished]).toEqual([[], true])
    expect(await host.differences(build)).toEqual([])
    expect(read.sort()).toEqual(['changed since.pak', 'changed since.pak', 'wrong.pak'])
  })

  test.each([2 * DAY_MS, -DAY_MS])(
    'finds a file that the disk has damaged without changing its date, if the verification was %i ms ago',
    async (ageMs) => {
      const build = game().build({ files: { 'wrong.pak': old, 'lost.pak': old } })
      const installed = await host.install(build)
      await damage('wrong.pak')
      const { files } = await verifyInstalled(build, installed, ageMs)
      await damage('lost.pak')
      files['lost.pak']!.rightSinceMs = lastChangeOf(await stat(host.pathOf('lost.pak')))
      await host.install(build, 'LOCALDIFFCACHE')
      expect(await host.differences(build)).toEqual([])
    },
  )

  test.each(['reconstructing', 'committing'] as const)(
    'that is interrupted while %s ends with the right files',
    async (phase) => {
      const files = (content: Content) => ({ 'a.pak': content, 'b.pak': concat(content, content) })
      await host.install(game().build({ files: files(old) }))
      const next = game().build({ files: files(inserted(old, { at: 10, bytes: 3 })) })
      // The record on disk stays as it was at the start of the phase, as after a crash.
      let stale = ''
      await host.install(next, 'LOCALDIFFCACHE', ({ controller }) => {
        let seen = 0
        controller.subscribe('sync', ({ progress }) => {
          if (controller.status !== phase) return
          stale ||= JSON.stringify(progress)
          seen += 1
          if (seen === 2) controller.stop()
        })
      })
      expect(stale).not.toBe('')
      await writeFile(host.pathOf('control-1.progress'), stale)
      const run = await host.resume(next)
      expect([run.told, run.isFinished]).toEqual([[], true])
      expect(await host.differences(next)).toEqual([])
      expect(await host.filesOnDisk()).toEqual(['a.pak', 'b.pak'])
    },
  )

  test.each([
    ['reports everything as unchanged', [{ ...wholeFile, matchOffset: 0 }]],
    ['reports everything at a wrong offset', [{ ...wholeFile, matchOffset: 10 }]],
    ['reports nothing', []],
  ])('survives a differ that %s', async (_, foundBlockSpans) => {
    await host.install(game().build({ files: { 'a.pak': old } }))
    const next = game().build({ files: { 'a.pak': inserted(old, { at: 10, bytes: 3 }) } })
    const spans = { missingBlockSpans: [], foundBlockSpans }
    const run = await host.install(next, 'LOCALDIFFCACHE', ({ controller }) => {
      const differ = { controller: new BaseAppEvent(), diff: () => Promise.resolve(right(spans)) }
      controller.params.libsBindingsStore = { cloneDiffer: () => differ as BuildInfoDifferBinding }
    })
    expect([run.told, run.isFinished]).toEqual([[], true])
    expect(await host.differences(next)).toEqual([])
    expect(await host.filesOnDisk()).toEqual(['a.pak'])
  })

  test('that is stopped during the comparison leaves the installed build unchanged', async () => {
    const build = game().build({ files: { 'a.pak': old } })
    await host.install(build)
    const next = game().build({ files: { 'a.pak': inserted(old, { at: 10, bytes: 3 }) } })
    const run = await host.install(next, 'LOCALDIFFCACHE', ({ controller }) => {
      const { libsBindingsStore } = controller.params
      const cloneDiffer = () => {
        const differ = libsBindingsStore.cloneDiffer()
        differ.controller.subscribe('start', () => setImmediate(() => controller.stop()))
        return differ
      }
      controller.params.libsBindingsStore = { cloneDiffer }
    })
    expect([run.told, run.isFinished]).toEqual([[], false])
    expect((await host.storedProgress()).status).toBe('installed')
    expect(await host.differences(build)).toEqual([])
  })

  test('downloads a block that can no longer be copied because the old file is gone', async () => {
    await host.install(game().build({ files: { 'a.pak': old } }))
    const next = game().build({ files: { 'a.pak': inserted(old, { at: 10, bytes: 3 }) } })
    const run = await host.install(next, 'LOCALDIFFCACHE', ({ controller }) => {
      const stopWatching = controller.subscribe('hardSync', async () => {
        stopWatching()
        await rename(host.pathOf('a.pak'), host.pathOf('../moved'))
      })
    })
    expect([run.told, run.isFinished]).toEqual([[], true])
    expect(await host.differences(next)).toEqual([])
  })

  test('saves its record before it replaces the first old file', async () => {
    await host.install(game().build({ files: { 'a.pak': old } }))
    const next = game().build({ files: { 'a.pak': inserted(old, { at: 10, bytes: 3 }) } })
    let record = ''
    await host.install(next, 'LOCALDIFFCACHE', ({ controller }) =>
      controller.logger.subscribe('log', ([tag]) => {
        if (tag === 'commitInfo') record ||= readFileSync(host.pathOf('control-1.progress'), 'utf8')
      }),
    )
    const { files } = JSON.parse(record) as Awaited<ReturnType<typeof host.storedProgress>>
    expect(
      Object.values(files['a.pak']!.blocks).every((block) => 'reconstructed' in block && block.reconstructed),
    ).toBe(true)
  })

  test('removes dropped files even if an earlier attempt ended right after it had saved the new manifest', async () => {
    await host.install(game().build({ files: { 'a.pak': 'a', 'gone.pak': 'gone' } }))
    const next = game().build({ files: { 'a.pak': 'b' } })
    await syncManifest(host.control, await host.manifestOf(next))
    await host.install(next, 'LOCALDIFFCACHE')
    expect(await host.filesOnDisk()).toEqual(['a.pak'])
  })

  test('removes files that an earlier update could not remove', async () => {
    const build = game().build({ files: { 'a.pak': 'a' } })
    const { controller } = await host.install(build)
    await writeFile(host.pathOf('gone.pak'), 'of a build before')
    controller.progress!.obsoleteFiles = { 'gone.pak': { removed: false } }
    await host.install(build, 'LOCALDIFFCACHE')
    expect(await host.filesOnDisk()).toEqual(['a.pak'])
  })

  test('removes the staged blocks of an interrupted update that is not resumed', async () => {
    await host.install(game().build({ files: { 'a.pak': old } }))
    const next = game().build({ files: { 'a.pak': inserted(old, { at: 10, bytes: 3 }) } })
    await host.install(next, 'LOCALDIFFCACHE', stopAfterBytes(1000 * KB))
    expect(await host.filesOnDisk()).not.toEqual(['a.pak'])
    expect((await host.install(next, 'LOCALDIFFCACHE')).isFinished).toBe(true)
    expect(await host.filesOnDisk()).toEqual(['a.pak'])
  })

  test('does not use leftover files that have the names of its own temporary files', async () => {
    await host.install(game().build({ files: { 'a.pak': old } }))
    await writeFile(host.pathOf('a.pak-.bak'), 'left by an earlier update')
    await writeFile(host.pathOf('a.pak--0'), readAll(generated('left', 3 * MB)))
    await mkdir(host.pathOf('a.pak--1/full'), { recursive: true })
    for (const content of [changed(old, { at: 5, bytes: 5 }), inserted(old, { at: 10, bytes: 3 })]) {
      const next = game().build({ files: { 'a.pak': content } })
      const run = await host.install(next, 'LOCALDIFFCACHE')
      expect([run.told, run.isFinished]).toEqual([[], true])
      expect(await host.differences(next)).toEqual([])
    }
  })

  test('that changes nothing downloads nothing', async () => {
    const build = game().build({ files: { 'a.pak': old } })
    await host.install(build)
    host.studio.requests.length = 0
    expect((await host.install(build, 'LOCALDIFFCACHE')).isFinished).toBe(true)
    expect(blobRequests()).toEqual([])
  })
})

test('an install can be resumed after its drive was unplugged and plugged in again', async () => {
  const build = game().build({
    files: { 'data/a.pak': 3000 * KB, 'data/b.pak': 3000 * KB, 'z.pak': 3000 * KB },
  })
  const elsewhere = path.join(host.control.appDirectory, '../unplugged')
  const run = await host.install(build, 'CLEANINSTALL', ({ controller }) => {
    const stopWatching = controller.subscribe('sync', ({ progress }) => {
      if (!Object.values(progress.files).some((file) => file.truncatedSync)) return
      stopWatching()
      void rename(host.control.appDirectory, elsewhere)
    })
    controller.subscribe('error', () => controller.isActive() && controller.stop())
  })
  expect([run.told.length > 0, run.isFinished]).toEqual([true, false])

  // Fails if the hub has written new files in its place.
  await rename(elsewhere, host.control.appDirectory)
  expect((await host.resume(build)).isFinished).toBe(true)
  expect(await host.differences(build)).toEqual([])
})
