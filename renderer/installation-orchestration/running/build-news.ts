/** What the installers say of a build while they work on it. */
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { InstallationPreparationCodec } from '../../../shared/installers/install-status.ts'
import type { SmartBuildProgress } from '../../../shared/installers/smart-build-channels.ts'
import { downloadManagerProxy, smartBuildManagerProxy } from '../../foundation/proxies/proxies.ts'

/** Tells each word about one control from now on. Returns its stop. */
export type Watch<News> = (controlId: string, listener: (news: News) => void) => Unsubscribe

/** Preparations and installs of one control are told on one channel. */
function only<News>(isWanted: (news: News) => boolean, watch: Watch<News>): Watch<News> {
  return (controlId, listener) => watch(controlId, (news) => isWanted(news) && listener(news))
}
const isPreparation = (news: unknown) => InstallationPreparationCodec.is(news)
/** Beside a staging that goes on. */
const isMigration = ({ status }: SmartBuildProgress) => status === 'migrating cache'

/** A paused download says nothing more, and its card wants to show how far it has come. */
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
  /** Forgets it, so that the next download starts from zero. */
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
  /** Gives the last word at once. */
  installation: only((news) => !isPreparation(news), downloadManagerProxy.installationStatus),
  verification: downloadManagerProxy.verificationStatus,
  /** The path of a zipped log. The downloader does not say which build it is about. */
  brokenFileLog: (_controlId: string, listener: (zipLogPath: string) => void): Unsubscribe =>
    downloadManagerProxy.brokenFileLog(listener),
  smartDownload: smartDownload.watch,
  smartStaging: only((news) => !isMigration(news), smartBuildManagerProxy.stagingStatus),
  smartVerify: smartBuildManagerProxy.verifyStatus,
  smartRepair: smartBuildManagerProxy.repairStatus,
  smartError: smartBuildManagerProxy.errorStatus,
}
export type BuildNews = typeof buildNews
