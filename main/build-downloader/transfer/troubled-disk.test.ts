/** What the member is told when the disk refuses to work, and how an install continues once it works again. */
import { truncateSync } from 'node:fs'
import { chmod, readdir, stat } from 'node:fs/promises'

import { afterEach, beforeEach, expect, test } from 'vitest'

import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { left } from '../../../shared/core/result.ts'
import { generated, inserted, slice } from '../../../studio/content/content.ts'
import { prepareDiskTroubles } from '../../../test/harness/killable-hub/disk-troubles.ts'
import { makeInstallFixture } from './testing/install-fixture.ts'
import type { InstallFixture } from './testing/install-fixture.ts'

const disk = await prepareDiskTroubles()
let host: InstallFixture
beforeEach(async () => {
  host = await makeInstallFixture()
})
afterEach(async () => {
  disk.refuse({ folder: '', changes: 0, code: '' })
  await host.close()
})

const game = () => host.studio.world.game('Comet')

test('a drive that fills up while a file is put together is reported as full', async () => {
  const old = generated('old', 500_000)
  await host.install(game().build({ files: { 'a.pak': old } }))
  const next = game().build({ files: { 'a.pak': inserted(old, { at: 10, bytes: 3 }) } })
  disk.refuse({ folder: host.pathOf('a.pak-.bak'), changes: Infinity, code: 'ENOSPC' })
  const told: ErrorRecord[] = []
  const full = await host.install(next, 'LOCALDIFFCACHE', ({ controller }) =>
    controller.subscribe('error', (error) => {
      told.push(error)
      controller.stop()
    }),
  )
  expect(told[0]).toMatchObject({
    load: { sign: 'PatchErrorFileWrite', data: { load: { data: { code: 'ENOSPC' } } } },
  })
  expect(full.isFinished).toBe(false)

  disk.refuse({ folder: '', changes: 0, code: '' })
  expect((await host.resume(next)).isFinished).toBe(true)
  expect(await host.differences(next)).toEqual([])
  expect(await host.filesOnDisk()).toEqual(['a.pak'])
})

test('a download stops if the disk keeps refusing it, and can be resumed later', async () => {
  const build = game().build({ files: { 'a.pak': 500_000 } })
  disk.refuse({ folder: host.pathOf('a.pak'), changes: Infinity, code: 'EIO' })
  const refused = await host.install(build)
  expect([refused.told, refused.isFinished]).toEqual([expect.arrayContaining(['PatchErrorFileWrite']), false])

  disk.refuse({ folder: '', changes: 0, code: '' })
  expect((await host.resume(build)).isFinished).toBe(true)
  expect(await host.differences(build)).toEqual([])
})

test('an update continues with a file that could not be created at first', async () => {
  const old = generated('old', 200_000)
  await host.install(game().build({ files: { 'a.pak': old } }))
  const next = game().build({ files: { 'a.pak': slice(old, 65_536) } })
  disk.refuse({ folder: host.pathOf('a.pak-.bak'), changes: 4, code: 'EBUSY' })
  const run = await host.install(next, 'LOCALDIFFCACHE')
  expect([run.told, run.isFinished]).toEqual([['PatchErrorFileProvision'], true])
  expect(await host.differences(next)).toEqual([])
})

test('an update replaces files that a version control system has left read-only', async () => {
  const old = {
    'replaced.pak': 'a',
    'longer.pak': generated('b', 100_000),
    'shorter.pak': generated('c', 100_000),
  }
  await host.install(game().build({ files: old }))
  for (const file of Object.keys(old)) await chmod(host.pathOf(file), 0o444)
  const files = {
    'replaced.pak': 'b',
    'longer.pak': generated('b', 200_000),
    'shorter.pak': generated('c', 90_000),
  }
  const next = game().build({ files })
  const run = await host.install(next, 'LOCALDIFFCACHE')
  expect([run.told, run.isFinished]).toEqual([[], true])
  expect(await host.differences(next)).toEqual([])
  // An administrator can write to a read-only file, so check that the flag is really gone.
  expect((await stat(host.pathOf('replaced.pak'))).mode & 0o200).toBe(0o200)
})

test('an update waits while the game whose program it replaces is running', async () => {
  await host.install(game().build({ files: { 'a.exe': 50_000, 'b.pak': 50_000 } }))
  const next = game().build({ files: { 'a.exe': 50_001, 'b.pak': 50_001 } })
  disk.refuse({ folder: host.pathOf('a.exe'), changes: 500, code: 'EBUSY' })
  const run = await host.install(next, 'LOCALDIFFCACHE')
  expect([run.told, run.isFinished]).toEqual([['PatchErrorFileWrite'], true])
  expect(await host.differences(next)).toEqual([])
})

test('an update waits for a file that another program holds, reports it, and continues soon after the file is free', async () => {
  const old = generated('old', 500_000)
  await host.install(game().build({ files: { 'a.pak': old } }))
  const next = game().build({ files: { 'a.pak': inserted(old, { at: 10, bytes: 3 }) } })
  let longestWaitMs = 0
  const run = await host.install(next, 'LOCALDIFFCACHE', ({ controller }) => {
    const { clock } = controller.params
    const after: typeof clock.after = (ms, work) => {
      longestWaitMs = Math.max(longestWaitMs, ms)
      return clock.after(ms, work)
    }
    controller.params.clock = { ...clock, after }
    controller.logger.subscribe('log', ([tag]) => {
      if (tag === 'commitInfo') disk.refuse({ folder: host.pathOf('a.pak'), changes: 12, code: 'EBUSY' })
    })
  })
  expect([run.told, run.isFinished]).toEqual([['CommitErrorRemoveFile'], true])
  expect(await host.differences(next)).toEqual([])
  expect(longestWaitMs).toBeLessThanOrEqual(10_000)
})

test.each([
  ['finishes', 'one of its files cannot be read for a while', 10, 'EACCES'],
  ['ends unfinished', 'one of its files cannot be read for over a minute', Infinity, 'EACCES'],
  ['finishes', 'one of its files belongs to a running game for over a minute', 200, 'ETXTBSY'],
])('an install %s if %s, and reports it once', async (end, _when, times, code) => {
  const refused = Promise.resolve(left({ code }))
  const build = game().build({ files: { 'a.pak': 1000 } })
  const run = await host.install(build, 'CLEANINSTALL', ({ controller: { params } }) => {
    const { checksums } = params
    let refusals = times
    const isRefused = () => refusals-- > 0
    params.checksums = {
      ...checksums,
      digest: (...file) => (isRefused() ? refused : checksums.digest(...file)),
      flush: (file) => (isRefused() ? refused : checksums.flush(file)),
    }
  })
  expect([run.told, run.isFinished]).toEqual([['PatchErrorFileWrite'], end === 'finishes'])
  expect(await host.differences(build)).toEqual([])
})

test.each(['manifest', 'datasource', 'progress'])(
  'an install whose %s cannot be saved ends before it downloads anything',
  async (record) => {
    disk.refuse({ folder: host.pathOf(`control-1.${record}`), changes: 1, code: 'ENOSPC' })
    const run = await host.install(game().build({ files: { 'a.pak': 1000 } }))
    expect([run.told, run.isFinished]).toEqual([['InstallInitUnknownError'], false])
    expect(await readdir(host.control.appDirectory)).toEqual([])
  },
)

test('a clean install on a full disk leaves the existing build complete', async () => {
  const build = game().build({ files: { 'a.pak': 1000 } })
  await host.install(build)
  disk.refuse({ folder: host.pathOf('control-1.progress'), changes: 1, code: 'ENOSPC' })
  const run = await host.install(game().build({ files: { 'b.pak': 1000 } }))
  expect([run.told, run.isFinished]).toEqual([['InstallInitUnknownError'], false])
  expect(await host.differences(build)).toEqual([])
  expect((await host.storedProgress()).status).toBe('installed')
})

test('an install continues once a file can be written again', async () => {
  const build = game().build({ files: { 'a.pak': 300_000 } })
  let isHeld = false
  const run = await host.install(build, 'CLEANINSTALL', ({ controller }) =>
    controller.logger.subscribe('log', ([tag]) => {
      if (tag !== 'retrieveBlock' || isHeld) return
      isHeld = true
      disk.refuse({ folder: host.pathOf('a.pak'), changes: 1, code: 'EACCES' })
    }),
  )
  expect([run.told, run.isFinished]).toEqual([['PatchErrorFileWrite'], true])
  expect(await host.differences(build)).toEqual([])
})

test('a finished file that another program truncates before its commit is downloaded again', async () => {
  const build = game().build({ files: { 'a.pak': 1000, 'b.pak': 1000 } })
  let isCut = false
  const run = await host.install(build, 'CLEANINSTALL', ({ controller }) =>
    controller.logger.subscribe('log', ([tag]) => {
      if (tag !== 'commitInfo' || isCut) return
      isCut = true
      truncateSync(host.pathOf('b.pak'), 10)
    }),
  )
  expect([isCut, run.told, run.isFinished]).toEqual([true, [], true])
  expect(await host.differences(build)).toEqual([])
})
