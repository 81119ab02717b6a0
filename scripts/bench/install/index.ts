/** Installs beside plain tools on the same sample studio, in the same run. */
import { open } from 'node:fs/promises'
import path from 'node:path'

import { generateBuildInfoBlocksDownloadURLs } from '../../../shared/api/build-info/operations.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Figure, Measurement } from '../../bench.ts'
import { installWithHub } from './hub.ts'
import { install, run, secondsOf, withFolder, withStudio } from './processes.ts'
import type { StudioPlace } from './studio-process.ts'

const GB = 2 ** 30
const SLOTS = 5

async function signedAddress({ apiParam, namespace, build, firstFileId }: StudioPlace): Promise<string> {
  const buildInfoBuildId = build.infoId
  const reply = await generateBuildInfoBlocksDownloadURLs({
    apiParam,
    namespace,
    buildInfoBuildId,
    blockUUIDs: [firstFileId],
  })
  if (isLeft(reply)) throw new Error(reply.left.load.sign)
  const urls: Record<string, string> = reply.right.urls
  return urls[firstFileId]!
}

async function changeMegabyte(file: string, at: number): Promise<void> {
  const handle = await open(file, 'r+')
  await handle.write(Buffer.alloc(2 ** 20, 1), 0, 2 ** 20, at)
  await handle.close()
}

const oneLargeFile: Measurement = () =>
  withStudio({ build: { files: { 'large.pak': 4 * GB } } }, (place) =>
    withFolder(async (folder): Promise<Figure[]> => {
      const url = await signedAddress(place)
      const file = path.join(folder, 'curl')
      const fetching = await secondsOf(async () => {
        await run('curl', '--fail', '--silent', '--output', file, url)
        // The hub calls nothing installed that a power failure could still take.
        await run('sync', file)
      })
      const hashing = await secondsOf(() => run('openssl', 'dgst', '-sha256', file))
      const ceiling = fetching + hashing
      await run('rm', file)

      const game = path.join(folder, 'game')
      const whole = await install({ place, folder: game, mode: 'CLEANINSTALL' })
      // The studio works out the checksums of the blocks when they are first asked for.
      await run('curl', '--fail', '--silent', '--output', '/dev/null', `${url.split('?')[0]}.zsync`)
      await changeMegabyte(path.join(game, 'large.pak'), GB + 12_345)
      const repair = await install({ place, folder: game, mode: 'LOCALDIFFCACHE' })
      return [
        { what: 'curl and sync, then openssl, on one file of 4 GB', value: ceiling, unit: 's' },
        { what: 'the same file installed, checked and flushed to the disk', value: whole.seconds, unit: 's' },
        {
          what: '  its share of what the tools reach',
          value: ceiling / whole.seconds,
          unit: '',
          atLeast: 1.1,
        },
        { what: '  longest pause of the main loop', value: whole.longestPauseMs, unit: 'ms', atMost: 50 },
        {
          what: 'written by a repair of the file with 1 MB changed',
          value: repair.writtenMB,
          unit: 'MB',
          atMost: 2,
        },
        { what: '  its time', value: repair.seconds, unit: 's' },
      ]
    }),
  )

const manySmallFiles: Measurement = () => {
  const [files, delayMs] = [10_000, 20]
  const ideal = (files * delayMs) / SLOTS / 1000
  return withStudio({ build: { files, fileBytes: 4096 }, delayMs }, (place) =>
    withFolder(async (folder): Promise<Figure[]> => {
      const { seconds } = await install({ place, folder, mode: 'CLEANINSTALL' })
      return [
        {
          what: `${files} files of 4 KB, ${delayMs} ms for each reply, ${SLOTS} at a time: ideal`,
          value: ideal,
          unit: 's',
        },
        { what: '  installed', value: seconds, unit: 's', atMost: ideal * 1.3 },
      ]
    }),
  )
}

const hugeManifest: Measurement = async () => {
  const installFiles = (files: number) =>
    withStudio({ build: { files, fileBytes: 1024 } }, (place) =>
      withFolder((folder) => installWithHub(place, folder)),
    )
  const small = await installFiles(10_000)
  const large = await installFiles(100_000)
  const [smallMs, largeMs] = [small.seconds / 10, large.seconds / 100]
  return [
    { what: 'each of 10,000 files of 1 KB', value: smallMs, unit: 'ms' },
    { what: 'each of 100,000 files of 1 KB', value: largeMs, unit: 'ms', atMost: smallMs * 1.3 },
    { what: '  peak memory of the whole hub', value: large.peakMemoryMB, unit: 'MB', atMost: 400 },
    {
      what: '  slowest answer to another call meanwhile',
      value: large.slowestAnswerMs,
      unit: 'ms',
      atMost: 50,
    },
  ]
}

export default [oneLargeFile, manySmallFiles, hugeManifest]
