/** The native disk-usage module in the hub's "libs" folder. The hub prefers it to the system's tools. */
import { createRequire } from 'node:module'
import path from 'node:path'

import { list, number, record, text, union } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'

const BytesCodec = union(number, text)

/** In bytes, as numbers or decimal strings. */
export const ModuleUsageCodec = record({ free: BytesCodec, total: BytesCodec }, 'ModuleUsage')
export type ModuleUsage = TypeOf<typeof ModuleUsageCodec>

export const ModuleDisksCodec = list(
  record({ path: text, free: BytesCodec, total: BytesCodec }, 'ModuleDisk'),
  'ModuleDisks',
)
export type ModuleDisks = TypeOf<typeof ModuleDisksCodec>

export interface DiskUsageModule {
  getDiskUsage(folder: string): unknown
  getAllDisksUsage(): unknown
}

export function getDiskUsageModulePath(libsDir: string, platform: NodePlatform): string {
  return path.join(libsDir, platform === 'darwin' ? 'diskusage-mac' : 'diskusage', 'diskusage.node')
}

/** Throws if the module is missing or does not load. */
export function loadDiskUsageModule(file: string): DiskUsageModule {
  return createRequire(import.meta.url)(file) as DiskUsageModule
}
