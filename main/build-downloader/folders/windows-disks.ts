/*
 * Answers disk questions for paths with drive letters, from the native module or from a
 * command-line tool. The first query lets chooseWindowsCommand pick the tool, and later ones reuse
 * it until askTool fails.
 */
import type { DiskUsage } from '../../../shared/installers/installation-directories.ts'
import type { SystemDisks } from './system-disks.ts'
import type { ModuleDisks } from './disk-usage-module.ts'
import type { Command } from './run-tool.ts'
import { assertUsage, InvalidPathError, parseToolOutput, readWholeNumber } from './tool-output.ts'
import { chooseWindowsCommand } from './windows-command.ts'
import type { WindowsMachine } from './windows-command.ts'

export function makeWindowsDisks(machine: WindowsMachine): SystemDisks {
  let preferred: Command | null = null

  async function readLines(): Promise<DiskUsage[]> {
    const { command, output } = preferred
      ? { command: preferred, output: null }
      : await chooseWindowsCommand(machine)
    preferred = command
    // The test run's output serves the first query, so the tool does not run twice.
    return parseToolOutput(output ?? (await machine.runTool(command))).map(readLine)
  }

  return {
    assertPath(folder) {
      if (folder[1] === ':') return
      throw new InvalidPathError(`The following path is invalid (should be X:\\...): ${folder}`)
    },
    // "D:\Games" gives "D:". The colon is checked by assertPath, not here.
    diskOf: (folder) => folder.slice(0, 2),
    async askTool(folder) {
      try {
        return assertUsage((await readLines()).filter(({ diskPath }) => isOnDisk(folder, diskPath)))
      } catch (error) {
        // A system update may have removed the tool, so the next query chooses again.
        preferred = null
        // A folder without a matching disk also ends up here, not just a failed tool.
        throw error
      }
    },
    fromModule,
    // Drops the dashes below PowerShell's header, and drives without a size, since NaN > 0 is
    // false.
    listWithTool: async () =>
      (await readLines()).filter((usage) => isDrive(usage.diskPath) && usage.size > 0),
  }
}

const isDrive = (disk: string): boolean => disk[1] === ':'

const isOnDisk = (folder: string, disk: string): boolean =>
  folder.toLowerCase().startsWith(disk.replace('/', '').toLowerCase())

/**
 * Expects the columns in the order caption, free space, size. An empty drive prints only "E:", so
 * both numbers become NaN.
 */
const readLine = ([diskPath = '', free, size]: string[]): DiskUsage => ({
  diskPath,
  free: readWholeNumber(free),
  size: readWholeNumber(size),
})

/**
 * Turns "C:\" into "C:", the form that the tools print, and leaves out volumes without a drive
 * letter.
 */
const fromModule = (disks: ModuleDisks): DiskUsage[] =>
  disks
    .map(({ path, free, total }) => ({
      diskPath: path.replace(/[\\/]/g, ''),
      free: Number(free),
      size: Number(total),
    }))
    .filter(({ diskPath }) => isDrive(diskPath))
