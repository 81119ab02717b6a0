/** Colours and labels for each state of a playtest. */
import { ChannelPlaytestState } from '../../../shared/api/channels/records.ts'
import type { ChannelPlaytest } from '../../../shared/api/channels/records.ts'
import { Enum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'
import { t } from '../../texts/texts.ts'

/** Colour of the band and of the badge in it. */
export const PlaytestAlertColor = Enum('yellow', 'base', 'green', 'blue')
export type PlaytestAlertColor = NameOf<typeof PlaytestAlertColor>

interface PlaytestAlertConfig {
  backgroundColor: PlaytestAlertColor
  badgeLabel: string
  /** Missing if there is nothing to press in this state. */
  buttonLabel?: string
}

const configs: Record<ChannelPlaytestState, PlaytestAlertConfig> = {
  open: {
    backgroundColor: PlaytestAlertColor.blue,
    badgeLabel: t('playtestAlert.status.open'),
  },
  upcoming: {
    backgroundColor: PlaytestAlertColor.yellow,
    badgeLabel: t('playtestAlert.status.upcoming'),
    buttonLabel: t('playtestAlert.button.upcoming'),
  },
  in_progress: {
    backgroundColor: PlaytestAlertColor.green,
    badgeLabel: t('playtestAlert.status.inProgress'),
    buttonLabel: t('playtestAlert.button.inProgress'),
  },
  completed: {
    backgroundColor: PlaytestAlertColor.base,
    badgeLabel: t('playtestAlert.status.completed'),
    buttonLabel: t('playtestAlert.button.completed'),
  },
}

/** For a state that this hub does not know, the band shows the backend's name of it. */
export const getPlaytestAlertConfig = (state: string): PlaytestAlertConfig =>
  (configs as Partial<Record<string, PlaytestAlertConfig>>)[state] ?? {
    backgroundColor: PlaytestAlertColor.base,
    badgeLabel: state,
  }

/** True if the state agrees with the planned times. Then a countdown shows when the next state begins. */
export function isOnSchedule(
  { state, start_time: start, end_time: end }: ChannelPlaytest,
  hasSchedule: boolean,
  now = new Date(),
): boolean {
  const isAhead = (time: string | null) => time !== null && now < new Date(time)
  switch (state) {
    case ChannelPlaytestState.open:
      return true
    case ChannelPlaytestState.upcoming:
      return isAhead(start)
    case ChannelPlaytestState.in_progress:
      return start !== null && now > new Date(start) && isAhead(end)
    case ChannelPlaytestState.completed:
      return hasSchedule && start !== null && end !== null
    default:
      return false
  }
}
