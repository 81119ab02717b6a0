/** The progress reports of the installers. */
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { InstallationPreparationCodec } from '../../../shared/installers/install-status.ts'
import type { SmartBuildProgress } from '../../../shared/installers/smart-build-channels.ts'
import { downloadManagerProxy, smartBuildManagerProxy } from '../../foundation/proxies/proxies.ts'

/** Calls the listener with each report about one control. Returns a function that stops this. */
export type Watch<News> = (controlId: string, listener: (news: News) => void) => Unsubscribe

/** Preparations and installs share one event, so each listener filters its own. */
function only<News>(isWanted: (news: News) => boolean, watch: Watch<News>): Watch<News> {
  return (controlId, listener) => watch(controlId, (news) => isWanted(news) && listener(news))
}
const isPreparation = (news: unknown) => InstallationPreparationCodec.is(news)
/** Reports about the cache, which arrive during a staging. */
const isMigration = ({ status }: SmartBuildProgress) => status === 'migrating cache'

/** Keeps the last report, since a paused download sends no more and its card still shows the progress. */
function remembering<News>(watch: Watch<News>) {
  const latest = new Map<string, News>()
  const remembered: Watch<News> = (controlId, listener) => {
    const last = latest.get(controlId)
    if (last !== undefined) listener(last)
    return watch(controlId, (news) => {
      latest.set(controlId, news)
      listener(news)
    })
  }
  /** Returns the last report and forgets it, so that the next download starts from zero. */
  function takeLatest(controlId: string): News | null {
    const last = latest.get(controlId) ?? null
    latest.delete(controlId)
    return last
  }
  return { watch: remembered, takeLatest }
}

const smartDownload = remembering<SmartBuildProgress>(smartBuildManagerProxy.downloadingStatus)

export const takeLatestDownload = smartDownload.takeLatest

export const buildNews = {
  preparation: only(isPreparation, downloadManagerProxy.installationPreparation),
  /** Calls the listener at once with the last report. */
  installation: only((news) => !isPreparation(news), downloadManagerProxy.installationStatus),
  verification: downloadManagerProxy.verificationStatus,
  /** Passes the path of a zipped log. The downloader does not say to which build it belongs. */
  brokenFileLog: (_controlId: string, listener: (zipLogPath: string) => void): Unsubscribe =>
    downloadManagerProxy.brokenFileLog(listener),
  smartDownload: smartDownload.watch,
  smartStaging: only((news) => !isMigration(news), smartBuildManagerProxy.stagingStatus),
  smartVerify: smartBuildManagerProxy.verifyStatus,
  smartRepair: smartBuildManagerProxy.repairStatus,
  smartError: smartBuildManagerProxy.errorStatus,
}
export type BuildNews = typeof buildNews
