import type { PlaytestReport } from '../../../shared/api/channels/records.ts'

const sum = (numbers: readonly number[]): number => numbers.reduce((total, one) => total + one, 0)

/** Adds up the reports of all tracks. */
export function addUp(reports: readonly PlaytestReport[]) {
  const sessions = sum(reports.map(({ session_count }) => session_count))
  const crashes = sum(reports.map(({ crash_count }) => crash_count))
  const highest = Math.max(...reports.map(({ top_issue_crash_count }) => top_issue_crash_count))
  return {
    sessions,
    crashes,
    bugs: sum(reports.map(({ feedback_count }) => feedback_count)),
    /** In percent. Negative when there were more crashes than sessions. */
    stabilityRate: sessions === 0 ? 0 : Math.round(((sessions - crashes) / sessions) * 100),
    /** The report with the most frequent crash. */
    top: reports.findLast(({ top_issue_crash_count }) => top_issue_crash_count === highest) ?? null,
  }
}
