import type { ChannelPlaytest } from '../../../shared/api/channels/records.ts'

export interface PlaytestAlertProps {
  playtest: ChannelPlaytest
  /** It was made from a schedule. */
  hasSchedule: boolean
  isArchived: boolean
  /** An administrator or developer: they put it into the archive. */
  isUserAllowed: boolean
  /** Those who may start and stop it. */
  isAdminOrCreator: boolean
  /** The schedule is still being read. */
  isFetchingScheduleDetail?: boolean
  isLoading?: boolean
  disabled?: boolean
  onClick(): void
  /** The playtest should be in its next state by now. Comes again until it is, once an earlier call has ended. */
  onCountdownFinish(): unknown
}
