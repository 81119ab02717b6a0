import type { PlaytestReport } from '../../../shared/api/channels/records.ts'

const sum = (numbers: readonly number[]): number => numbers.reduce((total, one) => total + one, 0)

/** Adds up what the playtest found out about each of its tracks. */
export function addUp(reports: readonly PlaytestReport[]) {
  const sessions = sum(reports.map(({ session_count }) => session_count))
  const crashes = sum(reports.map(({ crash_count }) => crash_count))
  const highest = Math.max(...reports.map(({ top_issue_crash_count }) => top_issue_crash_count))
  return {
    sessions,
    crashes,
    bugs: sum(reports.map(({ feedback_count }) => feedback_count)),
    /** In percent. Negative when a session has crashed more than once on average. */
    stabilityRate: sessions === 0 ? 0 : Math.round(((sessions - crashes) / sessions) * 100),
    /** The report with the crash that came most often. */
    top: reports.findLast(({ top_issue_crash_count }) => top_issue_crash_count === highest) ?? null,
  }
}
