/** Answers one question of the main process, which ends this worker once it has the answer. */
import path from 'node:path'

import {
  getDiskUsageModulePath,
  loadDiskUsageModule,
} from '../main/build-downloader/folders/disk-usage-module.ts'
import type { DiskUsageModule } from '../main/build-downloader/folders/disk-usage-module.ts'

const libsDir = path.join(import.meta.dirname, '..', 'libs')

function loadModule(): DiskUsageModule | null {
  try {
    return loadDiskUsageModule(getDiskUsageModulePath(libsDir, process.platform))
  } catch {
    return null
  }
}

process.on('message', (question) => {
  if (question !== 'getAllDisksUsage') return
  try {
    process.send?.({ results: loadModule()?.getAllDisksUsage() ?? null })
  } catch (thrown) {
    process.send?.({ error: thrown instanceof Error ? thrown.message : String(thrown) })
  }
})
