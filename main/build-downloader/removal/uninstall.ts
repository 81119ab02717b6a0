import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import { removeUnpackedBundle } from '../launch/mac-bundles.ts'
import { removeRecords } from '../stores/control-files.ts'
import { deleteDirIfEmpty } from '../transfer/bounded-files.ts'
import { removeFilesByProgress } from './remove-files.ts'

/** Lets an uninstall be stopped between two files. */
export class UninstallController extends BaseAppEvent<{ stop: null; error: unknown }> {
  active = true
  errors: unknown[] = []

  constructor() {
    super()
    this.subscribe('stop', () => (this.active = false))
    this.subscribe('error', (error) => {
      if (this.active) this.errors.push(error)
      this.active = false
    })
  }
}

export interface Uninstall {
  controller: UninstallController
  control: Control
  /** The record in the progress cache itself, so that others see that the build is being removed. */
  progress: ProgressRecord
}

/**
 * False if it was stopped, or if files could not be removed. The build's own records are then kept, so that the
 * removal can be continued.
 */
export async function uninstall({ controller, control, progress }: Uninstall): Promise<boolean> {
  progress.status = 'removing'
  const staying: string[] = []
  const emitRemoveError = (file: string) => staying.push(file)
  const params = { isActive: () => controller.active, emitRemoveError }
  if (!(await removeFilesByProgress({ control, progress, params }))) return false
  if (staying.length > 0) {
    // The next attempt then only has to remove these files, and need not check perhaps 100,000 others.
    const obsoleteFiles = Object.fromEntries(staying.map((file) => [file, { removed: false }]))
    Object.assign(progress, { files: {}, obsoleteFiles })
    return false
  }
  // DLC is in the folder of its game, which still needs its unpacked bundle.
  if (!control.parentControlId) await removeUnpackedBundle(control.appDirectory)
  await removeRecords(control)
  await deleteDirIfEmpty(control.appDirectory)
  return true
}
