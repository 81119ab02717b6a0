/**
 * Describes one channel with its tracks. A finished playtest comes with its results, a distribution channel with
 * details of its builds.
 */
import { fetchPlaytestReportByTrack } from '../../../shared/api/channel-playtests/operations.ts'
import { fetchChannelById } from '../../../shared/api/channels/operations.ts'
import type { ChannelDetail, PlaytestReport } from '../../../shared/api/channels/records.ts'
import { fetchIssueEventList } from '../../../shared/api/crash-events/operations.ts'
import { fetchFeedbackList } from '../../../shared/api/feedback/operations.ts'
import { fetchChannelMetricsById } from '../../../shared/api/tenant-manager/operations.ts'
import { fetchTrackList } from '../../../shared/api/tracks/operations.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import { getBuildDetail } from './build-tools.ts'
import type { ToolCall } from './tool.ts'

type Asking = Pick<ToolCall, 'ask' | 'namespace'>

const MOST_ROWS = { limit: 20, offset: 0 }

export async function getChannelDetail(call: Asking, gameId: string, channelId: string) {
  const { ask, namespace } = call
  const [channel, { data: tracks }] = await Promise.all([
    ask(fetchChannelById, { namespace, gameId, channelId }),
    ask(fetchTrackList, { namespace, gameId, channelId, ...MOST_ROWS }),
  ])
  if (channel.type === 'distribution') return describeDistribution(call, channel, tracks)
  if (channel.playtest?.state === 'completed') return describePlaytest(call, channel, tracks)
  return { ...channel, trackBuilds: tracks.map(describeTrack) }
}

/** Describes only the head, which is the build that the track offers now. */
const describeTrack = ({ id, name, builds: [head] }: Track) => ({
  id,
  name,
  build_id: head?.build_id,
  time: head?.time,
})

async function describeDistribution(call: Asking, channel: ChannelDetail, tracks: Track[]) {
  const { ask, namespace } = call
  const metrics = await ask(fetchChannelMetricsById, { namespace, channelId: channel.id })
  const trackBuilds = []
  for (const track of tracks) {
    const build = await describeHead(call, channel.game_id, track)
    trackBuilds.push({ ...track, ...(build && { build }) })
  }
  return { ...channel, trackBuilds, metrics }
}

async function describeHead(call: Asking, gameId: string, { builds: [head] }: Track) {
  if (!head?.build_id) return null
  const build = await getBuildDetail(call, { gameId, buildId: head.build_id })
  return {
    game_version_id: build.game_version_id,
    engine_name: build.engine_name,
    engine_version: build.engine_version,
    platform_id: build.platform_id,
    platform_name: build.platform_name,
    platform_architecture: build.platform_architecture,
    pdb_size: build.pdb_size,
    total_sessions: build.total_sessions,
    is_stable: build.is_stable,
    build_name: build.build_name,
    flag: build.flag,
  }
}

async function describePlaytest(call: Asking, channel: ChannelDetail, tracks: Track[]) {
  const { ask, namespace } = call
  const { id: playtestId, game_id: gameId } = channel
  const reports: PlaytestReport[] = []
  const trackBuilds = []
  for (const track of tracks) {
    const report = await ask(fetchPlaytestReportByTrack, { namespace, gameId, trackId: track.id })
    const { id: _, track_id: _track, ...found } = report
    reports.push(report)
    trackBuilds.push({
      ...describeTrack(track),
      report: found,
      topIssue: await describeTopIssue(call, channel, report),
    })
  }
  const { data: feedback } = await ask(fetchFeedbackList, { namespace, gameId, playtestId, ...MOST_ROWS })
  return {
    ...channel,
    trackBuilds,
    feedback: feedback.map(({ build_id, description, status, title, type, iam_display_name }) => ({
      build_id,
      description,
      status,
      title,
      type,
      iam_display_name,
    })),
    playtestSummary: summarize(reports),
  }
}

/** Describes an issue by its first crash in the playtest. Empty if the playtest has no issue. */
async function describeTopIssue(
  { ask, namespace }: Asking,
  { id: playtestId, game_id: gameId }: ChannelDetail,
  { top_issue_id: issueId }: PlaytestReport,
) {
  if (!issueId) return {}
  const asked = { namespace, gameId, issueId, playtestId, limit: 1, offset: 0 }
  const [event] = (await ask(fetchIssueEventList, asked)).data
  return {
    exception_message: event?.exception_message,
    callstack: event?.callstack,
    engine_name: event?.engine_name,
    game_version_name: event?.game_version_name,
    build_name: event?.build_name,
    platform_name: event?.platform_name,
    user_name: event?.user_name,
    computer_name: event?.computer_name,
  }
}

function summarize(reports: readonly PlaytestReport[]) {
  const sum = (field: 'session_count' | 'crash_count' | 'feedback_count') =>
    reports.reduce((total, report) => total + report[field], 0)
  const [sessions, crashes] = [sum('session_count'), sum('crash_count')]
  return {
    playtestStabilityRateSummary: sessions > 0 ? Math.round(((sessions - crashes) / sessions) * 100) : 0,
    sessionsSummary: sessions,
    crashesSummary: crashes,
    bugsSummary: sum('feedback_count'),
  }
}
