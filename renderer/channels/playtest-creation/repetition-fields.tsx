/*
 * Edits the part of the plan that says whether a playtest repeats, by which rule, and how many
 * hours ahead its builds are copied. The plan belongs to the caller and changes through
 * `onChange`; the one piece of local state is whether the rule dialog is open. Choosing to repeat
 * opens that dialog at once, and its outcome either stores a rule or takes the choice back. After
 * that a summary shows the rule and can reopen the dialog.
 */
import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { InfoCircleIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  ButtonVariant,
  ErrorMessage,
  Input,
  InputLabel,
  Select,
  SelectionStyles,
} from '../../widgets/screen/screen.ts'
import { getRecurrenceText } from '../recurrence/recurrence.ts'
import type { Recurrence } from '../recurrence/recurrence.ts'
import { formLabel } from './missing-field.ts'
import styles from './playtest-creation.module.css'
import { describeBuilds, RepeatPlaytestDialog } from './repeat-playtest-dialog.tsx'
import { followStart } from './schedule.ts'
import type { PlanFieldsProps } from './time-fields.tsx'

/**
 * The values are the booleans of `isRepeated` themselves, so the choice needs no conversion.
 */
const REPETITION_OPTIONS = [
  { value: false, label: t('AppComponent.playtest.scheduledPlaytest.repetition.notRepeat') },
  { value: true, label: t('AppComponent.playtest.scheduledPlaytest.repetition.repeat') },
]

/** Fields for the repetition, and for how long before each playtest its builds are copied from the source channel. */
export function RepetitionFields(props: PlanFieldsProps & { channel: ChannelDetail }) {
  const { channel, plan, errors, onChange } = props
  // Kept apart from `isRepeated`, because the dialog also opens for a rule that is already set.
  const [isAsking, setIsAsking] = useState(false)
  const { isRepeated, rule } = plan
  return (
    <>
      <div className={styles.pair}>
        <Select
          label={<InputLabel required label={formLabel.repetition} />}
          selectionClassName={SelectionStyles.bordered}
          options={REPETITION_OPTIONS}
          value={isRepeated}
          onChange={(next) => {
            // Clearing the rule makes the dialog start from its weekly default and keeps the
            // summary hidden until there is a new rule. Choosing no repetition passes no `rule`;
            // `findErrors` and `toSchedule` ignore a rule while `isRepeated` is false.
            onChange(next ? { isRepeated: true, rule: undefined } : { isRepeated: false })
            setIsAsking(next)
          }}
        />
        <SnapshotInput {...props} error={errors.snapshotHours} />
      </div>
      {isRepeated && rule && (
        <Summary
          channel={channel}
          rule={followStart(rule, plan.startDate)}
          error={errors.rule}
          onChangeRule={() => setIsAsking(true)}
        />
      )}
      {isAsking && (
        <RepeatPlaytestDialog
          channel={channel}
          startDate={plan.startDate}
          recurrence={rule}
          onDone={(next) => {
            // `isRepeated` is already true here, so the rule alone is passed.
            onChange({ rule: next })
            setIsAsking(false)
          }}
          onCancel={() => {
            // Cancelling a first rule leaves none, so the plan goes back to a single playtest.
            // Cancelling a change to an existing rule keeps both the rule and the repetition.
            onChange({ isRepeated: rule !== undefined })
            setIsAsking(false)
          }}
        />
      )}
    </>
  )
}

/**
 * The error comes in as its own prop because the caller picks it out of `errors`.
 */
function SnapshotInput({ plan, onChange, error }: PlanFieldsProps & { error: string | undefined }) {
  return (
    <div>
      <InputLabel
        label={formLabel.channelCreatedTime}
        tooltip={t('AppComponent.playtest.scheduledPlaytest.channelCreatedTime.tooltip')}
      />
      <div className={styles.hours}>
        <Input
          inputProps={{
            type: 'number',
            min: 1,
            step: 'any',
            'aria-label': formLabel.channelCreatedTime,
            value: plan.snapshotHours,
            // Stored as text, so that the field may be empty while the member types. `findErrors`
            // does the conversion: "1.5" passes, while "" becomes 0 and is reported.
            onChange: ({ target }) => onChange({ snapshotHours: target.value }),
          }}
        />
        {t('AppComponent.playtest.scheduledPlaytest.channelCreatedTime.helper')}
      </div>
      {error && <ErrorMessage message={error} />}
    </div>
  )
}

interface SummaryProps {
  channel: ChannelDetail
  rule: Recurrence
  error: string | undefined
  onChangeRule(): void
}

/**
 * Expects a rule that has been through `followStart`, so that the weekday shown is the one
 * `toSchedule` will send. The error stands beside the end of the series, since it concerns a
 * series that ends too early.
 */
function Summary({ channel, rule, error, onChangeRule }: SummaryProps) {
  const { repetation, ends } = getRecurrenceText(rule)
  return (
    <div className={styles.info}>
      <InfoCircleIcon size={16} />
      <ul className={styles.summary}>
        <li>{repetation}</li>
        <li>
          {ends}
          {error && <ErrorMessage message={error} />}
        </li>
        <li>{describeBuilds(channel)}</li>
      </ul>
      <Button buttonVariant={ButtonVariant.link} onClick={onChangeRule}>
        {t('common.change')}
      </Button>
    </div>
  )
}
