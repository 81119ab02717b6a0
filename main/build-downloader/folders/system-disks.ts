import type { DiskUsage } from '../../../shared/installers/installation-directories.ts'
import type { ModuleDisks } from './disk-usage-module.ts'

/** What differs between Windows and the others. */
export interface SystemDisks {
  /** Throws for a path that no disk of this system can hold. */
  assertPath(folder: string): void
  diskOf(folder: string): string
  askTool(folder: string): Promise<DiskUsage>
  fromModule(disks: ModuleDisks): DiskUsage[]
  /** Null where the tool only knows single disks. */
  listWithTool: (() => Promise<DiskUsage[]>) | null
}
