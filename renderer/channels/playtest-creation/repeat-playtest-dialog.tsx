import { Frequency } from 'rrule'
import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { InfoCircleIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import { RecurrenceForm } from '../recurrence/recurrence.ts'
import type { Recurrence } from '../recurrence/recurrence.ts'
import styles from './playtest-creation.module.css'

interface RepeatPlaytestDialogProps {
  channel: ChannelDetail
  startDate: Date | undefined
  /** The rule to change, when there is one. */
  recurrence: Recurrence | undefined
  onDone(rule: Recurrence): void
  onCancel(): void
}

export function RepeatPlaytestDialog(props: RepeatPlaytestDialogProps) {
  const { channel, startDate, recurrence, onDone, onCancel } = props
  const [startDay] = useState(() => weekdayOf(startDate ?? new Date()))
  const [rule, setRule] = useState(
    recurrence ?? { freq: Frequency.WEEKLY, interval: 1, byweekday: [startDay] },
  )
  return (
    <FormDialog
      className={styles.repeat}
      title={t('repeatPlaytestDialog.title')}
      action={t('common.done')}
      onAction={isWhole(rule) ? () => onDone(alignWithStart(rule, startDay)) : undefined}
      onClose={onCancel}
    >
      <RecurrenceForm defaultValues={rule} onChange={setRule} />
      <p className={styles.info}>
        <InfoCircleIcon size={16} />
        {describeBuilds(channel)}
      </p>
    </FormDialog>
  )
}

export const describeBuilds = ({ name }: ChannelDetail): string =>
  t('AppComponent.playtest.scheduledPlaytest.latestBuildInfo', { channelName: `"${name}"` })

/** Rules count from Monday. */
const weekdayOf = (date: Date): number => (date.getDay() + 6) % 7

const isWhole = ({ freq, interval, byweekday }: Recurrence): boolean =>
  interval >= 1 && (freq !== Frequency.WEEKLY || Boolean(byweekday?.length))

/** What is played on one day of the week is played on the day of the first time. */
function alignWithStart(rule: Recurrence, startDay: number): Recurrence {
  const isOnOneDay = rule.freq === Frequency.WEEKLY && rule.byweekday?.length === 1
  return isOnOneDay ? { ...rule, byweekday: [startDay] } : rule
}
