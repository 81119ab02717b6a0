import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import type { InstallController } from './install-controller.ts'

interface InstallProgressEvents {
  stop: null
  error: ErrorRecord
  tempFileRegistered: { filePath: string }
  fileWritten: { filePath: string }
  blockWritten: { filePath: string; uuid: string }
}

/** What the steps of one apply run have in common. */
export class InstallProgressController extends BaseAppEvent<InstallProgressEvents> {
  readonly controller: InstallController
  readonly appDirectory: string
  /** By path: the SHA-256 of files that arrived in a single request. */
  readonly digests = new Map<string, string>()
  /** By path: files whose length is being set. */
  readonly lengthsBeingSet = new Map<string, Promise<ErrorRecord | null>>()

  /** Paths of files that had wrong bytes and are being downloaded a second time. */
  readonly fetchedAgain = new Set<string>()

  constructor(controller: InstallController, appDirectory: string) {
    super()
    this.controller = controller
    this.appDirectory = appDirectory
    controller.subscribe('stop', () => this.emit('stop', null))
    this.subscribe('error', (error) => controller.emit('error', error))
  }

  isActive(): boolean {
    return this.controller.isActive()
  }
}
