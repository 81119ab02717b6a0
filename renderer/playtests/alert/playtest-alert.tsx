import { ChannelPlaytestState } from '../../../shared/api/channels/records.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { Badge, BadgeStyles, Button, StateBand } from '../../widgets/screen/screen.ts'
import type { PlaytestAlertProps } from './alert-props.ts'
import { getPlaytestAlertConfig, isOnSchedule } from './playtest-states.ts'
import { ScheduledPlaytestAlert } from './scheduled-playtest-alert.tsx'
import { useNextState } from './use-next-state.ts'

/** Shows the state of a playtest, and the button that moves it on. */
export function PlaytestAlert(props: PlaytestAlertProps) {
  const { playtest, hasSchedule, isFetchingScheduleDetail } = props
  // Needed here too: a playtest that is late is no longer on schedule and shows no countdown.
  useNextState(playtest, props.onCountdownFinish)
  // The key restarts the countdown for each state.
  if (isOnSchedule(playtest, hasSchedule)) return <ScheduledPlaytestAlert key={playtest.state} {...props} />

  const { backgroundColor, badgeLabel } = getPlaytestAlertConfig(playtest.state)
  return (
    <StateBand
      colour={backgroundColor}
      isLoading={isFetchingScheduleDetail}
      right={<PlaytestAction {...props} />}
    >
      <Badge className={BadgeStyles[backgroundColor]}>{badgeLabel}</Badge>
    </StateBand>
  )
}

const clickData: Partial<Record<string, string>> = {
  upcoming: CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_START_PLAYTEST_BUTTON,
  completed: CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_ARCHIVE_BUTTON,
}

/** The button that moves the playtest on, if the member may press it. */
function PlaytestAction(props: PlaytestAlertProps) {
  const { isArchived, isUserAllowed, isAdminOrCreator, isLoading = false, disabled = false, onClick } = props
  const { state } = props.playtest
  const { buttonLabel } = getPlaytestAlertConfig(state)
  const isOver = state === ChannelPlaytestState.completed
  if (!buttonLabel || !isUserAllowed || (isOver ? isArchived : !isAdminOrCreator)) return null
  return (
    <Button isLoading={isLoading} disabled={disabled} clickData={clickData[state]} onClick={onClick}>
      {buttonLabel}
    </Button>
  )
}
