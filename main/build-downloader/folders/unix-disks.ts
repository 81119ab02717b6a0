/*
 * Answers disk questions on systems with POSIX paths, either from the native module's figures or
 * by running df for one folder. The df table passes through parseToolOutput and readLine, and
 * assertUsage then picks the row or throws.
 */
import { existsSync } from 'node:fs'
import path from 'node:path'

import type { DiskUsage } from '../../../shared/installers/installation-directories.ts'
import type { SystemDisks } from './system-disks.ts'
import type { RunTool } from './run-tool.ts'
import { assertUsage, InvalidPathError, parseToolOutput, readWholeNumber } from './tool-output.ts'

const KILOBYTE = 1024

export function makeUnixDisks(runTool: RunTool): SystemDisks {
  return {
    assertPath(folder) {
      if (path.posix.normalize(folder).startsWith('/')) return
      throw new InvalidPathError(`The following path is invalid (should start by /): ${folder}`)
    },
    // "/Volumes/Backup/Games" gives "Backup", and "/Users/a" gives "/".
    diskOf: (folder) => /^\/Volumes\/([^/]+)/.exec(folder)?.[1] ?? '/',
    async askTool(folder) {
      // -P keeps each disk on one line, -k sets the unit that readLine expects, and -- stops a
      // folder from being read as an option.
      const output = await runTool(['df', '-Pk', '--', getFirstExistingParentPath(folder)])
      return assertUsage(parseToolOutput(output).map(readLine))
    },
    fromModule: (disks) =>
      disks.map((disk) => ({ diskPath: disk.path, free: Number(disk.free), size: Number(disk.total) })),
    listWithTool: null,
  }
}

/** A folder that does not exist yet will be on the disk of its nearest existing parent. */
export function getFirstExistingParentPath(folder: string): string {
  let existing = path.resolve(folder)
  // The root is its own parent, which ends the loop.
  while (!existsSync(existing) && path.dirname(existing) !== existing) existing = path.dirname(existing)
  return existing
}

/**
 * "/dev/sda1 1000 400 600 40% /mnt" gives 600 * 1024 = 614400 free bytes on "/mnt".
 */
const readLine = ([, size, , free, , mountPoint = '']: string[]): DiskUsage => ({
  diskPath: mountPoint,
  free: readWholeNumber(free) * KILOBYTE,
  size: readWholeNumber(size) * KILOBYTE,
})
