import type { ChannelPlaytest } from '../../../shared/api/channels/records.ts'

export interface PlaytestAlertProps {
  playtest: ChannelPlaytest
  /** The playtest belongs to a schedule. */
  hasSchedule: boolean
  isArchived: boolean
  /** True for administrators and developers, who may archive the playtest. */
  isUserAllowed: boolean
  /** True for those who may start and stop the playtest. */
  isAdminOrCreator: boolean
  /** The schedule is still loading. */
  isFetchingScheduleDetail?: boolean
  isLoading?: boolean
  disabled?: boolean
  onClick(): void
  /**
   * Called when the playtest should have reached its next state. Called again until it has, but never before an
   * earlier call has ended.
   */
  onCountdownFinish(): unknown
}
