/** Compares the install of one large file with plain tools that do the same work one after another. */
import { open, rm } from 'node:fs/promises'
import path from 'node:path'

import { generateBuildInfoBlocksDownloadURLs } from '../../../shared/api/build-info/operations.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { loadManifest, syncProgress } from '../../../main/build-downloader/stores/control-files.ts'
import { makeBrokenProgress } from '../../../main/build-downloader/verify/verify.ts'
import type { Figure, Measurement } from '../../bench.ts'
import { installInProcess, run, secondsOf, withFolder, withStudio } from './processes.ts'
import type { InstallCost } from './install-process.ts'
import type { StudioPlace } from './studio-process.ts'

const GB = 2 ** 30
/** Both are measured alternately, because other programs may slow the machine down for a while. */
const ROUNDS = 3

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

/** Marks the file as broken, as a verification would do, so that the build can be repaired. */
async function markBroken(appDirectory: string, file: string): Promise<void> {
  const control = { controlId: 'bench', appDirectory }
  const { value: manifest } = await loadManifest(control)
  await syncProgress(control, makeBrokenProgress(manifest!, new Set([file])))
}

/** Returns seconds. */
async function installWithTools(url: string, file: string): Promise<number> {
  const seconds = await secondsOf(async () => {
    await run('curl', '--fail', '--silent', '--output', file, url)
    // The hub also flushes a file to the disk before it counts as installed.
    await run('sync', file)
    await run('openssl', 'dgst', '-sha256', file)
  })
  await rm(file)
  return seconds
}

const median = (values: readonly number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

const oneLargeFile: Measurement = () =>
  withStudio({ build: { files: { 'large.pak': 4 * GB } } }, (place) =>
    withFolder(async (folder): Promise<Figure[]> => {
      const url = await signedAddress(place)
      const game = path.join(folder, 'game')
      const tools: number[] = []
      const installs: InstallCost[] = []
      for (let round = 0; round < ROUNDS; round++) {
        await rm(game, { recursive: true, force: true })
        tools.push(await installWithTools(url, path.join(folder, 'curl')))
        installs.push(await installInProcess({ place, folder: game, mode: 'CLEANINSTALL' }))
      }
      // The studio calculates the checksums of the blocks at the first request for them.
      await run('curl', '--fail', '--silent', '--output', '/dev/null', `${url.split('?')[0]}.zsync`)
      await changeMegabyte(path.join(game, 'large.pak'), GB + 12_345)
      await markBroken(game, 'large.pak')
      const repair = await installInProcess({ place, folder: game, mode: 'LOCALDIFFCACHE' })

      const ceiling = median(tools)
      const seconds = median(installs.map((cost) => cost.seconds))
      const longestPauseMs = Math.max(...installs.map((cost) => cost.longestPauseMs))
      return [
        { what: 'curl and sync, then openssl, on one file of 4 GB', value: ceiling, unit: 's' },
        { what: 'the same file installed, checked and flushed to the disk', value: seconds, unit: 's' },
        {
          what: '  its speed, as a share of that of the tools',
          value: ceiling / seconds,
          unit: '',
          atLeast: 1.1,
        },
        { what: '  longest block of the event loop', value: longestPauseMs, unit: 'ms', atMost: 50 },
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

export default [oneLargeFile]
