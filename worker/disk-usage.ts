import type { DiskUsageModule } from '../main/build-downloader/folders/disk-usage-module.ts'

/**
 * Runs in a process of its own. The last argument is the path of the native module. The process is started from this
 * function's source text, because the bundled hub has no second script file. So don't use anything from outside the
 * function.
 */
export function runDiskUsageWorker(): void {
  const file = process.argv.at(-1)!

  function loadModule(): DiskUsageModule | null {
    try {
      return process.getBuiltinModule('node:module').createRequire(file)(file) as DiskUsageModule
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
}
