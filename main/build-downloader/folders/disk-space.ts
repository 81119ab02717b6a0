/**
 * Finds out how much disk space there is. If the native module is missing or fails, the system's own tools are used.
 */
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import type { AllDiskUsage, DiskUsage } from '../../../shared/installers/installation-directories.ts'
import { diskSpaceLog } from './log.ts'
import { ModuleDisksCodec, ModuleUsageCodec } from './disk-usage-module.ts'
import type { DiskUsageModule, ModuleDisks, ModuleUsage } from './disk-usage-module.ts'
import { makeUnixDisks } from './unix-disks.ts'
import type { WindowsMachine } from './windows-command.ts'
import { makeWindowsDisks } from './windows-disks.ts'

export interface DiskSources extends WindowsMachine {
  platform: NodePlatform
  /** Null if the native module is missing or does not load. */
  nativeModule: DiskUsageModule | null
  /** Lists all disks in a separate process. */
  askWorker(): Promise<unknown>
}

export interface DiskSpace {
  getDiskUsage(folder: string): Promise<DiskUsage>
  /** By disk. Contains only the disk of "/" on systems whose disks cannot be listed. */
  getAllDiskUsage(): Promise<AllDiskUsage>
}

export function makeDiskSpace(sources: DiskSources): DiskSpace {
  const isWindows = sources.platform === 'win32'
  const system = isWindows ? makeWindowsDisks(sources) : makeUnixDisks(sources.runTool)
  const hasModuleForAllDisks = isWindows || sources.platform === 'darwin'

  async function getDiskUsage(folder: string): Promise<DiskUsage> {
    system.assertPath(folder)
    const usage = askModule(sources.nativeModule, folder)
    if (!usage) return system.askTool(folder)
    return { diskPath: system.diskOf(folder), free: Number(usage.free), size: Number(usage.total) }
  }

  async function listDisks(): Promise<DiskUsage[]> {
    const disks = hasModuleForAllDisks ? await askForAllDisks(sources) : null
    if (disks) return system.fromModule(disks)
    return system.listWithTool ? system.listWithTool() : [await getDiskUsage('/')]
  }

  return {
    getDiskUsage,
    getAllDiskUsage: async () =>
      Object.fromEntries((await listDisks()).map((usage) => [usage.diskPath, usage])),
  }
}

function askModule(nativeModule: DiskUsageModule | null, folder: string): ModuleUsage | null {
  try {
    const diskUsageResult = nativeModule?.getDiskUsage(folder)
    diskSpaceLog.debug('getDiskUsage', { diskUsageResult })
    return ModuleUsageCodec.is(diskUsageResult) ? diskUsageResult : null
  } catch (error) {
    diskSpaceLog.error('getDiskUsage', { error, path: folder })
    return null
  }
}

async function askForAllDisks({ askWorker }: DiskSources): Promise<ModuleDisks | null> {
  try {
    const result = await askWorker()
    diskSpaceLog.debug('getAllDiskUsage', { result })
    return ModuleDisksCodec.is(result) ? result : null
  } catch (error) {
    diskSpaceLog.error('getAllDiskUsage', { error })
    return null
  }
}
