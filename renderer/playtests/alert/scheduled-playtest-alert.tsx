import { ChannelPlaytestState } from '../../../shared/api/channels/records.ts'
import {
  COMMON_FORMAT_TIME_AM_PM,
  formatDate,
  formatPrefferedDateFormat,
  useCountdown,
} from '../../foundation/dates/dates.ts'
import { usePreferredDateFormat } from '../../foundation/state/state.ts'
import { ClockIcon } from '../../icons/app/app-icons.ts'
import { CalendarIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button, CorelibTooltip, StateBand, Stepper, TooltipPosition } from '../../widgets/screen/screen.ts'
import type { PlaytestAlertProps } from './alert-props.ts'
import styles from './alert.module.css'
import { Countdown } from './countdown.tsx'
import { getPlaytestAlertConfig } from './playtest-states.ts'
import { endOfState } from './use-next-state.ts'

const steps = [
  {
    state: ChannelPlaytestState.open,
    tooltipId: 'playtest-scheduled-alert-open-tooltip',
    explanation: t('AppComponent.playtest.scheduledPlaytest.tooltip.open'),
    caption: t('AppComponent.playtest.scheduledPlaytest.countdownToUpcoming'),
  },
  {
    state: ChannelPlaytestState.upcoming,
    tooltipId: 'playtest-scheduled-alert-upcoming-tooltip',
    explanation: t('AppComponent.playtest.scheduledPlaytest.tooltip.upcoming'),
    caption: t('AppComponent.playtest.scheduledPlaytest.playtestWillStartIn'),
  },
  {
    state: ChannelPlaytestState.in_progress,
    tooltipId: 'playtest-scheduled-alert-inProgress-tooltip',
    explanation: t('AppComponent.playtest.scheduledPlaytest.tooltip.inProgress'),
    caption: t('AppComponent.playtest.scheduledPlaytest.playtestWillEndIn'),
  },
  {
    state: ChannelPlaytestState.completed,
    tooltipId: 'playtest-scheduled-alert-completed-tooltip',
    explanation: t('AppComponent.playtest.scheduledPlaytest.tooltip.completed'),
    caption: t('AppComponent.playtest.scheduledPlaytest.playtestHasCompleted'),
  },
]

const NOTHING_LEFT = { day: 0, hour: 0, minute: 0, second: 0 }

const labels = steps.map(({ state }) => getPlaytestAlertConfig(state).badgeLabel)
const tooltipIds = steps.map(({ tooltipId }) => tooltipId)

/** Shows the steps of a scheduled playtest, a countdown to the next one, and its dates. */
export function ScheduledPlaytestAlert(props: PlaytestAlertProps) {
  const { playtest, isArchived, isUserAllowed, isFetchingScheduleDetail = false } = props
  const { state, start_time, end_time } = playtest
  const end = endOfState(playtest)
  const { countdown } = useCountdown(end)

  const step = steps.findIndex((other) => other.state === state)
  const isOver = state === ChannelPlaytestState.completed
  return (
    <>
      <StateBand
        colour={getPlaytestAlertConfig(state).backgroundColor}
        isLoading={isFetchingScheduleDetail || (end !== null && !countdown)}
        right={
          <>
            <span>{steps[step]?.caption}</span>
            {end && <Countdown {...(countdown ?? NOTHING_LEFT)} />}
            {isOver && isUserAllowed && !isArchived && (
              <Button
                disabled={props.disabled ?? false}
                isLoading={props.isLoading ?? false}
                onClick={props.onClick}
              >
                {getPlaytestAlertConfig(state).buttonLabel}
              </Button>
            )}
          </>
        }
        foot={start_time && end_time && <Dates start={start_time} end={end_time} />}
      >
        <Stepper items={labels} activeItem={step} tooltipIds={tooltipIds} />
      </StateBand>
      {steps.map(({ tooltipId, explanation }, index) => (
        <CorelibTooltip
          key={tooltipId}
          id={tooltipId}
          place={TooltipPosition.bottom}
          content={<ScheduledPlaytestStateTooltip explanation={explanation} isInActive={index > step} />}
        />
      ))}
    </>
  )
}

interface StateTooltipProps {
  explanation: string
  /** The playtest has not reached this state yet. */
  isInActive: boolean
}

export const ScheduledPlaytestStateTooltip = ({ explanation, isInActive }: StateTooltipProps) => (
  <span className={isInActive ? styles.later : undefined}>{explanation}</span>
)

function Dates({ start, end }: { start: string; end: string }) {
  const { isUKDateFormat } = usePreferredDateFormat()
  const dayOf = (date: string) => formatPrefferedDateFormat({ date, isUKFormat: isUKDateFormat }).trim()
  const timeOf = (date: string) => formatDate(date, COMMON_FORMAT_TIME_AM_PM)
  return (
    <div className={styles.dates}>
      <CalendarIcon size={24} />
      <span>
        {dayOf(start)} - {dayOf(end)}
      </span>
      <span aria-hidden>•</span>
      <ClockIcon size={24} />
      <span>
        {timeOf(start)} - {timeOf(end)}
      </span>
    </div>
  )
}
