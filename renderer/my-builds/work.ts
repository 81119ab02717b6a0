/** Describes the work on a build for its row. */
import type { InstallationStatus } from '../../shared/installers/install-status.ts'
import type { SmartBuildProgress } from '../../shared/installers/smart-build-channels.ts'
import { StagingRemainingDBJobStatus } from '../../shared/installers/tool-records.ts'
import type { VerificationStatusUpdate } from '../../shared/installers/verification.ts'
import type { BuildState } from '../installation-orchestration/installation-orchestration.ts'
import { t } from '../texts/texts.ts'

export interface Work {
  text: string
  /** From 0 to 1. Null if unknown. */
  share: number | null
  /** In bytes per second. */
  rate?: number | undefined
}

const shareOf = (done: number | undefined, all: number | undefined): number | null =>
  done && all ? Math.min(done / all, 1) : null

export function describePlainWork(
  state: BuildState,
  installation: InstallationStatus | null,
  verification: VerificationStatusUpdate | null,
): Work | null {
  const { written, all } = installation?.summary?.data ?? {}
  const share = shareOf(written, all)
  const rate = installation?.speed
  switch (state) {
    case 'preparing':
      return { text: t('MyBuildsPage.table.preparing'), share: null }
    case 'downloading':
      return { text: t('MyBuildsPage.table.downloading'), share: share ?? 0, rate }
    case 'paused':
    case 'half repaired':
      return { text: t('MyBuildsPage.table.downloadPaused'), share }
    case 'verifying':
      return {
        text: t('MyBuildsPage.table.verifying'),
        share: shareOf(verification?.checked, verification?.total) ?? 0,
      }
    case 'repairing':
      return { text: t('MyBuildsPage.table.repairing'), share: share ?? 0, rate }
    default:
      return null
  }
}

/** Checks count files, downloads count bytes. */
const shareOfTool = ({ current, total, current_byte, total_byte }: SmartBuildProgress): number | null =>
  shareOf(current_byte, total_byte) ?? (total_byte ? null : shareOf(current, total))

/** `news` is the latest progress of this kind of work, including the part before a pause. */
export function describeSmartWork(
  state: BuildState,
  isQueued: boolean,
  news: SmartBuildProgress | null,
): Work | null {
  const share = news && shareOfTool(news)
  if (isQueued) return { text: t('MyBuildsPage.table.queued'), share: null }
  switch (state) {
    case 'downloading':
      return news
        ? { text: t('MyBuildsPage.table.downloading'), share: share ?? 0, rate: news.rate }
        : { text: t('MyBuildsPage.table.preparing'), share: null }
    case 'staging':
      return news?.status === StagingRemainingDBJobStatus
        ? { text: t('MyBuildsPage.table.finishing'), share: shareOfJobs(news) }
        : { text: t('MyBuildsPage.table.staging'), share: share ?? 0 }
    case 'paused':
    case 'cut off':
      return { text: t('MyBuildsPage.table.downloadPaused'), share }
    case 'verifying':
      return { text: t('MyBuildsPage.table.verifying'), share: share ?? 0 }
    case 'repairing':
      return { text: t('MyBuildsPage.table.repairing'), share: share ?? 0 }
    default:
      return null
  }
}

/** The files are complete, but the installer is still writing its database. */
const shareOfJobs = ({ remaining_db_job: left, remaining_db_job_initial: all }: SmartBuildProgress): number =>
  left && all ? Math.max(0, 1 - left / all) : 0
