import type { ComponentProps } from 'react'

import type { ChannelPlaytestState } from '../../../shared/api/channels/records.ts'
import { Section } from '../../gallery/sheet.tsx'
import { PlaytestAlert } from './playtest-alert.tsx'

const nothing = () => {}
const HOUR_MS = 3_600_000
const inHours = (hours: number) => new Date(Date.now() + hours * HOUR_MS).toISOString()

type Times = [upcoming: number, start: number, end: number]

const stateOf = (state: ChannelPlaytestState, times?: Times) => {
  const [upcoming_time = null, start_time = null, end_time = null] = times?.map(inHours) ?? []
  return { hasSchedule: Boolean(times), playtest: { id: state, state, upcoming_time, start_time, end_time } }
}

const faces: Record<string, Partial<ComponentProps<typeof PlaytestAlert>>> = {
  'Scheduled, open': stateOf('open', [333.1, 334, 337.5]),
  'Scheduled, upcoming': stateOf('upcoming', [-1, 5.1, 8.6]),
  'Scheduled, in progress': stateOf('in_progress', [-2.7, -1.7, 1.8]),
  'Scheduled, completed': stateOf('completed', [-28, -27, -23.5]),
  'Until the schedule is read': { ...stateOf('upcoming', [-1, 5.1, 8.6]), isFetchingScheduleDetail: true },
  'Quick, upcoming': stateOf('upcoming'),
  'Quick, in progress': stateOf('in_progress'),
  'Quick, completed': stateOf('completed'),
  'Quick, archived': { ...stateOf('completed'), isArchived: true },
  'Quick, for a user': { ...stateOf('upcoming'), isUserAllowed: false },
  'Quick, starting': { ...stateOf('upcoming'), isLoading: true },
  'Quick, not subscribed': { ...stateOf('upcoming'), disabled: true },
}

export default function PlaytestAlerts() {
  return Object.entries(faces).map(([title, face]) => (
    <Section key={title} title={title}>
      <PlaytestAlert
        {...stateOf('open')}
        isArchived={false}
        isUserAllowed
        isAdminOrCreator
        onClick={nothing}
        onCountdownFinish={nothing}
        {...face}
      />
    </Section>
  ))
}
