/** Compares installs with the same work without a hub, on the same sample studio. */
import type { Figure, Measurement } from '../../bench.ts'
import { installWithHub } from './hub.ts'
import largeFile from './large-file.ts'
import { installInProcess, withFolder, withStudio } from './processes.ts'

/**
 * Used just to calculate the ideal time and to label it. It isn't passed to the installer, so it
 * has to match the number of downloads that the installer runs at once.
 */
const SLOTS = 5

const manySmallFiles: Measurement = () => {
  const [files, delayMs] = [10_000, 20]
  // 10,000 files × 20 ms / 5 slots / 1000 gives 40 s, so the install may take up to 52 s.
  const ideal = (files * delayMs) / SLOTS / 1000
  return withStudio({ build: { files, fileBytes: 4096 }, delayMs }, (place) =>
    withFolder(async (folder): Promise<Figure[]> => {
      const { seconds } = await installInProcess({ place, folder, mode: 'CLEANINSTALL' })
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

/**
 * Compares the cost per file at two sizes. If the work grew faster than the number of files, the
 * larger build would exceed 1.3 times the smaller one's figure.
 */
const hugeManifest: Measurement = async () => {
  const installFiles = (files: number) =>
    withStudio({ build: { files, fileBytes: 1024 } }, (place) =>
      withFolder((folder) => installWithHub(place, folder)),
    )
  const small = await installFiles(10_000)
  const large = await installFiles(100_000)
  // Seconds × 1000 / files gives milliseconds for each file, which shortens to / 10 for 10,000
  // files and / 100 for 100,000. An install of 10,000 files in 20 s costs 2 ms each.
  const [smallMs, largeMs] = [small.seconds / 10, large.seconds / 100]
  return [
    { what: 'each of 10,000 files of 1 KB', value: smallMs, unit: 'ms' },
    { what: 'each of 100,000 files of 1 KB', value: largeMs, unit: 'ms', atMost: smallMs * 1.3 },
    { what: '  peak memory of the whole hub', value: large.peakMemoryMB, unit: 'MB', atMost: 400 },
    {
      what: '  slowest answer to another call',
      value: large.slowestAnswerMs,
      unit: 'ms',
      atMost: 50,
    },
  ]
}

export default [...largeFile, manySmallFiles, hugeManifest]
