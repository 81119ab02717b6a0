import { setMaxListeners } from 'node:events'

import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isRecord } from '../../../shared/core/codec.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { NodePlatform } from '../../../shared/frame/platforms.ts'
import type { Control } from '../../../shared/installers/control.ts'
import type { InstallationProgressStatus } from '../../../shared/installers/install-status.ts'
import {
  makeProgressFileToProgressBlocksMemo,
  makeProgressToObsoleteFilesMemo,
  makeProgressToProgressFilesMemo,
} from '../../../shared/installers/progress-helpers.ts'
import type { ProgressRecord, ProgressBlock } from '../../../shared/installers/progress.ts'
import { formatBytes } from '../../../shared/text/sizes.ts'
import { combineURLPaths } from '../../../shared/text/urls.ts'
import { beginTurn } from '../../../shared/core/turns.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import type { BlockFetcher } from './block-fetcher.ts'
import type { Checksums } from './checksums.ts'
import type { BuildInfoDifferBinding } from './differ.ts'
import { InstallLogger } from './install-logger.ts'
import { SecureURLManager } from './secure-urls.ts'
import type { BackendAccess } from './secure-urls.ts'
import type { SpeedLimitState } from './speed-limit.ts'
import { StreamSpeedRegulator } from './speed-regulator.ts'

const SPEED_LOG_MS = 4000

/** Everything that an install needs from the rest of the hub. */
export interface InstallParams extends BackendAccess {
  namespace: string
  /** The build's id in the build-info service. */
  buildId: string
  clock: Clock
  platform: NodePlatform
  /** For small requests; the blocks go through `blockFetcher`. */
  fetch: typeof globalThis.fetch
  blockFetcher: BlockFetcher
  checksums: Checksums
  speedLimitState: SpeedLimitState
  progressCache: Pick<ProgressCache, 'load'>
  libsBindingsStore: { cloneDiffer(): BuildInfoDifferBinding }
}

export interface ProgressAnnouncement {
  progress: ProgressRecord
  control: Control
}

export interface InstallControllerEvents {
  /** The record has changed. It may be saved later. */
  sync: ProgressAnnouncement
  /**
   * The record must be saved now. The engine awaits what the listeners return; a result with an `error` means that the
   * record was not saved.
   */
  hardSync: ProgressAnnouncement
  /** The same for the control, which says where the build is. A listener returns false if it was not saved. */
  syncControl: Control
  syncUI: { progress: ProgressRecord; controlId: string }
  preparing: { done: number; all: number }
  error: ErrorRecord
  stop: null
  /** Only when the build is complete. */
  finished: null
}

/** These errors end an install. All others are reported, and the failed step is retried. */
const StoppingErrorSignatures: ReadonlySet<string> = new Set([
  'PatchStopInterrupt',
  'InstallInitFileNameGenerationBadLuck',
  'InstallInitUnableToEnsureDir',
  'CommitErrorEnsureFile',
  'CommitErrorTruncateFile',
  'CommitErrorMoveTempFile',
  'InstallInitUnknownError',
  'PatchErrorUnknown',
  'CommitErrorUnknown',
])

/** One install, update, repair or resumption of one control, from its creation until `cleanUp`. */
export class InstallController extends BaseAppEvent<InstallControllerEvents> {
  readonly controlId: string
  readonly params: InstallParams
  /** Every loop and transfer of the install checks this before its next step. */
  active = true
  status: InstallationProgressStatus = 'downloading'
  progress: ProgressRecord | null = null
  readonly speedRegulator: StreamSpeedRegulator
  readonly logger = new InstallLogger()
  readonly secureURLManager: SecureURLManager
  readonly progressCache: Pick<ProgressCache, 'load'>
  localBlocksCacheAddresses: ReadonlySet<string> = new Set()
  readonly cleanupFunctions: (() => unknown)[] = [() => this.deactivate()]
  readonly memos = {
    progressToObsoleteFilesMemo: makeProgressToObsoleteFilesMemo(),
    progressToProgressFilesMemo: makeProgressToProgressFilesMemo(),
    progressFileToProgressBlocksMemo: makeProgressFileToProgressBlocksMemo(),
  }

  /** All blocks of a record, so that its progress can be summed up without going through all files. */
  readonly blockLists = new WeakMap<ProgressRecord, readonly ProgressBlock[]>()

  constructor(controlId: string, params: InstallParams) {
    super()
    this.controlId = controlId
    this.params = params
    this.progressCache = params.progressCache
    this.speedRegulator = new StreamSpeedRegulator(params.clock)
    this.secureURLManager = new SecureURLManager({ ...params, logger: this.logger })
    // All transfers of the install listen to this signal, which would cause Node's warning about too many listeners.
    setMaxListeners(0, this.signal)

    this.subscribe('sync', ({ progress }) => (this.progress = progress))
    this.subscribe('hardSync', ({ progress }) => (this.progress = progress))
    this.subscribe('error', ({ load }) => {
      if (this.active && StoppingErrorSignatures.has(load.sign)) this.deactivate()
    })
    this.subscribe('stop', () => this.deactivate())
    void this.logSpeed()
    void this.followSpeed()
  }

  /** Fires when the install stops, for whatever reason. */
  get signal(): AbortSignal {
    return this.secureURLManager.abortController.signal
  }

  isActive(): boolean {
    return this.active
  }

  stop(): void {
    this.emit('stop', null)
  }

  finished(): void {
    this.emit('finished', null)
  }

  setStatus(status: InstallationProgressStatus): void {
    this.status = status
  }

  syncUI(): void {
    if (this.progress) this.emit('syncUI', { progress: this.progress, controlId: this.controlId })
  }

  cleanUp(): void {
    for (const cleanUp of this.cleanupFunctions) cleanUp()
  }

  /** Can be done once per record: its blocks stay the same objects until the install ends. */
  async listBlocks(progress: ProgressRecord): Promise<void> {
    if (this.blockLists.has(progress)) return
    const blocks: ProgressBlock[] = []
    const turn = beginTurn()
    for (const filePath of Object.keys(progress.files)) {
      if (turn.isOver()) await turn.next()
      for (const block of Object.values<ProgressBlock>(progress.files[filePath]!.blocks)) blocks.push(block)
    }
    this.blockLists.set(progress, blocks)
  }

  /** True for errors that the member need not see: a stop, and the requests that it interrupted. */
  checkIfErrorIsIgnorable({ load: { sign, data } }: ErrorRecord): boolean {
    if (sign === 'PatchStopInterrupt') return true
    const cause = (data as ErrorRecord | null | undefined)?.load?.sign
    return !this.active && sign === 'PatchErrorSecureURLMissing' && cause === 'FetchErrorNetwork'
  }

  /** Redirects requests to the blocks cache in the local network. `makeURL` returns null if there is none. */
  makeLocalBlocksCacheConfigProvider() {
    return {
      makeURL: (signedURL: string): { url: string; headers: Record<string, string> } | null => {
        const [address] = this.localBlocksCacheAddresses
        const signed = URL.parse(signedURL)
        if (address === undefined || !signed) return null
        return {
          url: combineURLPaths(address, signed.pathname + signed.search),
          headers: { 'X-Forwarded-To': signed.origin },
        }
      },
    }
  }

  private deactivate(): void {
    this.active = false
    this.secureURLManager.abortController.abort()
  }

  private async logSpeed(): Promise<void> {
    while (this.active) {
      const speed = this.speedRegulator.getSpeed()
      const speedText = speed === 0 ? '0' : `${formatBytes(speed)}/sec`
      this.logger.log(['speed', `ControlId:${this.controlId} speed:${speedText}`])
      await sleep(SPEED_LOG_MS, this.params.clock, this.signal)
    }
  }

  private async followSpeed(): Promise<void> {
    while (this.active) {
      await this.speedRegulator.scheduleLagCalculation()
      this.syncUI()
    }
  }
}

/** False if the record could not be saved. */
export async function hardSync(
  controller: InstallController,
  announcement: ProgressAnnouncement,
): Promise<boolean> {
  const results = await Promise.all(controller.emit('hardSync', announcement))
  return !results.some((result) => isRecord(result) && !!result['error'])
}
