/** Works out what takes up the space on each disk of this machine. */
import type { AllDiskUsage } from '../../shared/installers/installation-directories.ts'

interface Placed {
  folder: string
  bytes: number
}

export interface DiskFigures {
  name: string
  totalBytes: number
  usedBytes: number
  buildBytes: number
  /** Null if the smart-build cache is on another disk. */
  cacheBytes: number | null
  /** Negative while builds are downloading, since each counts with its full size from the start. */
  otherBytes: number
  freeBytes: number
}

const isDriveLetter = (diskPath: string): boolean => /^[a-z]:/i.test(diskPath)

const isInside = (folder: string, mount: string): boolean =>
  folder === mount || folder.startsWith(mount.endsWith('/') ? mount : `${mount}/`)

/** The innermost mount that holds the folder, since "/" holds all of them. */
const findMount = (folder: string, mounts: readonly string[]): string | undefined =>
  mounts.filter((mount) => isInside(folder, mount)).sort((a, b) => b.length - a.length)[0]

export function describeDisks(
  disks: AllDiskUsage,
  builds: readonly Placed[],
  cache: Placed | null,
): DiskFigures[] {
  const mounts = Object.values(disks).map(({ diskPath }) => diskPath)
  return Object.values(disks).map(({ diskPath, size, free }) => {
    const holds = (folder: string, letter: string) =>
      isDriveLetter(diskPath) ? folder.startsWith(letter) : findMount(folder, mounts) === diskPath
    const buildBytes = builds
      .filter(({ folder }) => holds(folder, diskPath.toUpperCase()))
      .reduce((sum, { bytes }) => sum + bytes, 0)
    const cacheBytes = cache && holds(cache.folder, diskPath) ? cache.bytes : null
    const usedBytes = size - free
    return {
      name: diskPath,
      totalBytes: size,
      usedBytes,
      buildBytes,
      cacheBytes,
      otherBytes: usedBytes - buildBytes - (cacheBytes ?? 0),
      freeBytes: free,
    }
  })
}
