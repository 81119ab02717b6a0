import type { ChannelDetail, PlaytestReport } from '../../../shared/api/channels/records.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useIssueEventList } from '../../page-shell/data/replies/events.ts'
import { t } from '../../texts/texts.ts'
import { FailedState, LoadingState, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import { addUp } from './figures.ts'
import { PlaytestCrashGraph } from './playtest-crash-graph.tsx'
import styles from './report.module.css'
import type { PlaytestReports } from './use-playtest-reports.ts'

interface PlaytestReportSummaryProps {
  channel: ChannelDetail
  reports: PlaytestReports
}

/** Shows how stable the playtest's builds were, and their most frequent crash. */
export function PlaytestReportSummary({ channel, reports }: PlaytestReportSummaryProps) {
  const { stabilityRate, sessions, crashes, bugs, top } = addUp(reports.data)
  const figures = {
    [t('AppComponent.playtest.playtestReport.stabilityRate')]: `${stabilityRate}%`,
    [t('AppComponent.playtest.playtestReport.totalSessions')]: sessions,
    [t('AppComponent.playtest.playtestReport.totalCrashes')]: crashes,
    [t('AppComponent.playtest.playtestReport.totalBugs')]: bugs,
  }
  const { id, start_time, end_time } = channel.playtest ?? {}
  // The graph waits too. Otherwise it would move down when the figures arrive.
  if (reports.isLoading) return <LoadingState />
  if (reports.error) {
    return <FailedState error={reports.error.error} label="Errors" onRefresh={reports.readAgain} />
  }
  return (
    <div className={styles.summary}>
      <dl className={styles.figures}>
        {Object.entries(figures).map(([name, value]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      {top && <TopCrash key={top.top_issue_id} channel={channel} report={top} />}
      {id && start_time && end_time && (
        <PlaytestCrashGraph
          gameId={channel.game_id}
          playtestId={id}
          startTime={start_time}
          endTime={end_time}
        />
      )}
    </div>
  )
}

/** Describes the most frequent crash by its first event. */
function TopCrash({ channel, report }: { channel: ChannelDetail; report: PlaytestReport }) {
  const { namespace } = useMember()
  const issueId = report.top_issue_id
  const { data, error, isFetching } = useAnswer(
    useIssueEventList(),
    issueId && {
      gameId: channel.game_id,
      namespace,
      limit: 1,
      offset: 0,
      issueId,
      playtestId: channel.playtest?.id ?? '',
    },
  )
  if (error) return null
  const event = data?.data[0]
  return (
    <section className={styles.topCrash}>
      {isFetching ? (
        <ThreeDotsLoading />
      ) : (
        <div>
          <h3>{t('AppComponent.playtest.playtestReport.topCrash')}</h3>
          <p className={styles.exception}>{event?.exception_message || '-'}</p>
          <p className={styles.frame}>
            <b>{event?.callstack.function || '-'}</b>
            {event && ` ${event.callstack.location}: ${event.callstack.line_number}`}
          </p>
        </div>
      )}
      <dl className={styles.counts}>
        <div>
          <dt>{t('AppComponent.playtest.playtestReport.occurred')}</dt>
          <dd>{report.top_issue_crash_count}</dd>
        </div>
        <div>
          <dt>{t('AppComponent.playtest.playtestReport.users')}</dt>
          <dd>{report.top_issue_user_affected_count}</dd>
        </div>
      </dl>
    </section>
  )
}
