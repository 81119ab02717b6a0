/*
 * Asks for the repetition rule of a playtest in a dialog and hands it over when the member
 * confirms. The draft lives here: `RecurrenceForm` reports each change into it, and nothing
 * reaches the caller before `onDone`. `isWhole` decides whether there is an action to confirm
 * with.
 */
import { Frequency } from 'rrule'
import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { InfoCircleIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import { RecurrenceForm } from '../recurrence/recurrence.ts'
import type { Recurrence } from '../recurrence/recurrence.ts'
import styles from './playtest-creation.module.css'
import { followStart } from './schedule.ts'

/** `followStart` replaces the weekday with that of the first playtest. */
const EVERY_WEEK: Recurrence = { freq: Frequency.WEEKLY, interval: 1, byweekday: [0] }

interface RepeatPlaytestDialogProps {
  channel: ChannelDetail
  /**
   * While this is undefined, `followStart` falls back to today's weekday.
   */
  startDate: Date | undefined
  /** The current rule. Undefined for a new one. */
  recurrence: Recurrence | undefined
  onDone(rule: Recurrence): void
  onCancel(): void
}

export function RepeatPlaytestDialog(props: RepeatPlaytestDialogProps) {
  const { channel, startDate, recurrence, onDone, onCancel } = props
  // Computed once, on opening. A start on a Wednesday turns the weekly default from [0] into [2];
  // a rule with several weekdays stays as it is.
  const [rule, setRule] = useState(() => followStart(recurrence ?? EVERY_WEEK, startDate))
  return (
    <FormDialog
      className={styles.repeat}
      title={t('repeatPlaytestDialog.title')}
      action={t('common.done')}
      onAction={isWhole(rule) ? () => onDone(rule) : undefined}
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

/**
 * Shared with the summary in the repetition fields, so both places tell the member the same about
 * the builds.
 */
export const describeBuilds = ({ name }: ChannelDetail): string =>
  t('AppComponent.playtest.scheduledPlaytest.latestBuildInfo', { channelName: `"${name}"` })

/**
 * A weekly rule with `byweekday: []` is refused, since all weekday tiles can be switched off. An
 * interval of 0, as a field being edited may leave, is refused too. Daily and monthly rules need
 * just the interval.
 */
const isWhole = ({ freq, interval, byweekday }: Recurrence): boolean =>
  interval >= 1 && (freq !== Frequency.WEEKLY || Boolean(byweekday?.length))
