/** Publishes the downloader's changes to the pages, and limits how often. */
import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { MapResourceLock } from '../../../shared/core/locks.ts'
import { DownloadManagerChannels } from '../../../shared/installers/download-manager-channels.ts'
import { InstallErrorsCodec } from '../../../shared/installers/install-errors.ts'
import type { InstallationStatus } from '../../../shared/installers/install-status.ts'
import type { ProgressRecord } from '../../../shared/installers/progress.ts'
import type { VerificationStatusUpdate } from '../../../shared/installers/verification.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import type { ProgressCache } from '../stores/progress-cache.ts'
import type { Controls } from './controls.ts'
import type { DownloadStates } from './download-states.ts'
import type { ManagerEvents } from './manager-events.ts'
import type { ManagerLockViews } from './manager-locks.ts'

/** What the publishers read. They change nothing. */
export interface DownloadNews {
  readonly events: ManagerEvents
  readonly locks: ManagerLockViews
  readonly progressCache: Pick<ProgressCache, 'events' | 'loadImmediate'>
  readonly getControl: Controls['getControl']
  readonly summarizeProgress: DownloadStates['summarizeProgress']
}

const STATUS_PAUSE_MS = 500
const VERIFICATION_PAUSE_MS = 50
const BURST_PAUSE_MS = 50

/** Publishes one message per control, and then drops all others for a while. */
function makeGate(clock: Clock) {
  const held = new MapResourceLock()
  return (controlId: string, publish: () => void) => {
    void held.run(controlId, null, () => {
      publish()
      return sleep(STATUS_PAUSE_MS, clock)
    })
  }
}

function makeInstallationPublisher(bridge: MainBridge, news: DownloadNews, clock: Clock) {
  const publisher = bridge.makeMappedPublisher(DownloadManagerChannels.installationStatus)
  const pass = makeGate(clock)
  const statusOf = (controlId: string, progress: ProgressRecord): InstallationStatus => {
    const controller = news.locks.installMap.getLockedResource(controlId)
    return {
      summary: news.summarizeProgress(controlId, progress),
      ...(controller && { speed: controller.speedRegulator.getSpeed(), status: controller.status }),
    }
  }
  const announce = (controlId: string, progress: ProgressRecord | null) => {
    if (progress) pass(controlId, () => publisher.publish(controlId, statusOf(controlId, progress)))
  }
  news.progressCache.events.subscribe('set', ({ id, data }) => announce(id, data))
  news.events.installation.subscribe('syncUI', ({ controlId, progress }) => announce(controlId, progress))

  function publishAll(): void {
    for (const { id, publish } of publisher.triggerPublishAll()) {
      const control = news.getControl(id)
      const progress = control && news.progressCache.loadImmediate(control)
      if (progress) publish(statusOf(id, progress))
    }
  }
  // A page that starts to watch gets the current status at once, not only with the next change.
  publisher.events.subscribe('update', joinBursts(publishAll, clock))
}

/**
 * A page that shows hundreds of builds sends hundreds of subscriptions within a moment, each with a longer list. The
 * first is answered at once, the ones that follow are answered together.
 */
function joinBursts(answer: () => void, clock: Clock): () => void {
  let isAsked = false
  let isAnswering = false
  async function answerAll(): Promise<void> {
    isAnswering = true
    while (isAsked) {
      isAsked = false
      answer()
      await sleep(BURST_PAUSE_MS, clock)
    }
    isAnswering = false
  }
  return () => {
    isAsked = true
    if (!isAnswering) void answerAll()
  }
}

function makeInstallationPreparationPublisher(bridge: MainBridge, { events }: DownloadNews, clock: Clock) {
  const publisher = bridge.makeMappedPublisher(DownloadManagerChannels.installationPreparation)
  const pass = makeGate(clock)
  events.installationPreparation.subscribe('prepare', ({ controlId, data }) =>
    pass(controlId, () => publisher.publish(controlId, data)),
  )
}

function makeActivityPublisher(bridge: MainBridge, news: DownloadNews) {
  const publisher = bridge.makeMappedPublisher(DownloadManagerChannels.activity)
  const tell = ({ id }: { id: string }) => publisher.publish(id, null)
  const tellOfControl = ({ controlId }: { controlId: string }) => publisher.publish(controlId, null)
  const { arbitraryActivityChange, control } = news.events
  arbitraryActivityChange.subscribe('change', tellOfControl)
  control.subscribe('set', tellOfControl)
  control.subscribe('delete', tellOfControl)
  news.progressCache.events.subscribe('add', tell)
  news.progressCache.events.subscribe('delete', tell)
  const tellOfLock = <Resource>({ events }: Pick<MapResourceLock<Resource>, 'events'>) => {
    events.subscribe('locked', tell)
    events.subscribe('unlocked', tell)
  }
  tellOfLock(news.locks.executingMap)
  tellOfLock(news.locks.installMap)
  tellOfLock(news.locks.verifyMap)
  tellOfLock(news.locks.uninstallMap)
  tellOfLock(news.locks.installationPreparationMap)
}

/** Always publishes the newest message of each control, so that a page sees the end of a verification. */
function makeVerificationPublisher(bridge: MainBridge, { events }: DownloadNews, clock: Clock) {
  const publisher = bridge.makeMappedPublisher(DownloadManagerChannels.verificationStatus)
  const waiting = new Map<string, VerificationStatusUpdate>()
  let isPublishing = false

  async function publishWaiting(): Promise<void> {
    isPublishing = true
    for (const [controlId, status] of waiting) {
      waiting.delete(controlId)
      publisher.publish(controlId, status)
      await sleep(VERIFICATION_PAUSE_MS, clock)
    }
    isPublishing = false
  }

  events.verification.subscribe('update', ({ controlId, status }) => {
    waiting.set(controlId, status)
    if (!isPublishing) void publishWaiting()
  })
}

function makeFinishPublishers(bridge: MainBridge, { events, locks }: DownloadNews) {
  const installed = bridge.makePublisher(DownloadManagerChannels.installationFinish)
  const uninstalled = bridge.makePublisher(DownloadManagerChannels.uninstallationFinish)
  const errors = bridge.makePublisher(DownloadManagerChannels.installationErrors)
  const executed = bridge.makePublisher(DownloadManagerChannels.executeFinish)
  events.installation.subscribe('installed', installed.sendToAll)
  events.uninstallation.subscribe('uninstalled', uninstalled.sendToAll)
  events.installationErrors.subscribe('message', ({ controlId, error }) => {
    if (InstallErrorsCodec.is(error)) errors.sendToAll({ controlId, error })
  })
  locks.executingMap.events.subscribe('unlocked', ({ id, resource: { controlId } }) =>
    executed.sendToAll({ id, resource: { controlId } }),
  )
}

function makeSubprocessLogPublisher(bridge: MainBridge, { events }: DownloadNews) {
  const publisher = bridge.makeMappedPublisher(DownloadManagerChannels.subprocessLog)
  events.subprocessLog.subscribe('log', ({ log, controlId }) => publisher.publish(controlId, log))
}

export function makePublishers(bridge: MainBridge, news: DownloadNews, clock: Clock): void {
  makeInstallationPreparationPublisher(bridge, news, clock)
  makeInstallationPublisher(bridge, news, clock)
  makeActivityPublisher(bridge, news)
  makeVerificationPublisher(bridge, news, clock)
  makeFinishPublishers(bridge, news)
  makeSubprocessLogPublisher(bridge, news)
}
