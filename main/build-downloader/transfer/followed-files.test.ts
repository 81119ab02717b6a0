/*
 * Resumes the download of a file that is split into two requests and counts how often its checksum
 * has to be read from disk afterwards. A stopped install leaves its records in the folder,
 * `beginInTwoParts` rewrites them there, and `resume` picks up the rewritten ones. So the edit has
 * to come between the two runs.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { loadDataSource, loadProgress, syncDataSource, syncProgress } from '../stores/control-files.ts'
import { makeChecksums } from './checksums.ts'
import { makeInstallFixture } from './testing/install-fixture.ts'
import type { InstallFixture } from './testing/install-fixture.ts'

const BLOCK_BYTES = 2 ** 16

let fixture: InstallFixture
beforeEach(async () => {
  fixture = await makeInstallFixture()
})
afterEach(() => fixture.close())

/** An install that was stopped before its first byte. Its file needs two requests, like a file above 2 GB. */
async function beginInTwoParts() {
  const { control, studio } = fixture
  const files = { 'large.pak': 20 * BLOCK_BYTES }
  const build = studio.world
    .game('Comet')
    .build({ platform: 'linux', files, content: { blockSize: BLOCK_BYTES } })
  await fixture.install(build, 'CLEANINSTALL', ({ controller }) => {
    controller.subscribe('hardSync', () => controller.stop())
  })
  const { value: source } = await loadDataSource(control)
  const { value: progress } = await loadProgress(control)
  const [file] = source!.files
  const [block] = file!.blocks
  const progressFile = progress!.files['large.pak']!
  const progressBlock = progressFile.blocks[block!.uuid]!
  // The second part starts right after the first ends, at 5 after 4. With fewer than two blocks
  // the file would not be followed at all.
  file!.blocks = [
    { ...block!, endBlock: 4 },
    { ...block!, uuid: 'second', startBlock: 5 },
  ]
  // The keys have to match the uuids in the data source, because the blocks are looked up by them.
  progressFile.blocks = { [block!.uuid]: { ...progressBlock }, second: { ...progressBlock } }
  await syncDataSource(control, source!)
  await syncProgress(control, progress!)
  return build
}

test.each([
  ['is not read again for its checksum', {}, 0],
  ['is read again if its first bytes were downloaded twice', { surplusBytes: 1000 }, 1],
  ['is read again if it seems to be wrong, and then downloaded again', { corrupt: true }, 1],
])('a file that comes in several requests %s', async (_what, fault, readAgain) => {
  const build = await beginInTwoParts()
  fixture.studio.faults.next('GET */storage/*', fault)
  const checksums = makeChecksums({ workers: 4 })
  onTestFinished(checksums.close)
  const digest = vi.fn(checksums.digest)
  const run = await fixture.resume(build, ({ controller }) => {
    // Has to happen before the resumption begins, since the engine takes `checksums` out of the
    // params. `follow` stays as it was and is not counted.
    controller.params.checksums = { ...checksums, digest }
  })
  expect([run.isFinished, await fixture.differences(build)]).toEqual([true, []])
  expect(digest).toHaveBeenCalledTimes(readAgain)
})
