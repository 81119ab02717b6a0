import type { DiskUsage } from '../../../shared/installers/installation-directories.ts'
import type { ModuleDisks } from './disk-usage-module.ts'

/** The differences between Windows and other systems. */
export interface SystemDisks {
  /** Throws if the system cannot have such a path. */
  assertPath(folder: string): void
  diskOf(folder: string): string
  askTool(folder: string): Promise<DiskUsage>
  fromModule(disks: ModuleDisks): DiskUsage[]
  /** Null if the tool cannot list all disks. */
  listWithTool: (() => Promise<DiskUsage[]>) | null
}
