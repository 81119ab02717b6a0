/** Logs for support why a track was or was not updated. Each track has its own log file. */
import { buildAutoUpdateLogger } from '../../foundation/logging/page-logger.ts'
import type { AutoUpdateSettings, Skip, TrackFacts, Verdict } from './judge-track.ts'

export function logPass(info: string, load: object = {}, trackId = ''): void {
  buildAutoUpdateLogger({ trackId, message: { info: `[AutoUpdateWorker]${info}`, ...load } })
}

type Reason = (track: TrackFacts, settings: AutoUpdateSettings) => readonly [info: string, load: object]

const daily: (info: string) => Reason = (info) => (track) => [
  info,
  { timeDownload: track.automation?.timeDownload },
]

/** The other reasons apply to nearly every track all the time, so they are not logged. */
const REASONS: Partial<Record<Skip, Reason>> = {
  'another game': ({ isOfOpenGame }, settings) => [
    ' autoUpdateDownloadAllGames is not enable and not the same game',
    {
      autoUpdateDownloadAllGamesEnable: settings.autoUpdateDownloadAllGames,
      isSameGameId: isOfOpenGame,
    },
  ],
  'a game is running': (_track, settings) => [
    ' autoUpdateDownloadWhilePlaying is not enable and game is running',
    { autoUpdateDownloadWhilePlayingEnable: settings.autoUpdateDownloadWhilePlaying, runningBuild: true },
  ],
  'not wanted': ({ automation }, settings) => [
    ' autoUpdateDownloadChannelEnabled and channelAutoDownload is not enable',
    {
      autoUpdateDownloadChannelEnabled: settings.autoUpdateDownloadChannel,
      isChannelAutoDownload: automation?.autoDownload ?? false,
    },
  ],
  tomorrow: daily(' After schedule'),
  'not yet': daily(' Before delay window schedule'),
}

export function logVerdict(
  trackId: string,
  track: TrackFacts,
  verdict: Verdict,
  settings: AutoUpdateSettings,
): void {
  if (typeof verdict === 'string') return logPass(' Running fetchAutoUpdatePrerequisite', {}, trackId)
  const reason = REASONS[verdict.skip]?.(track, settings)
  if (reason) logPass(...reason, trackId)
}
