import { useState } from 'react'

import { SCHEDULE_EXISTS } from '../../../shared/api/channel-playtests/records.ts'
import type { ScheduledPlaytest } from '../../../shared/api/channels/records.ts'
import { extractServiceErrorCode } from '../../../shared/request/backend-error.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CHANNEL_NAME_MAXLENGTH } from '../../foundation/vocabulary/constants.ts'
import { useChannelLimits } from '../../page-shell/shared-state/channel-limits.ts'
import { useReadSubscribedAgain } from '../../page-shell/shared-state/subscribed-channels.ts'
import { useCreateScheduledPlaytest } from '../../page-shell/data/playtests.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog, LineDivider } from '../../widgets/screen/screen.ts'
import { ChannelNameInput, DescriptionInput } from '../creation/channel-fields.tsx'
import { useOpenChannel } from '../use-membership.ts'
import { useReadChannelAgain } from '../use-read-channel-again.ts'
import { CREATED_MS, describeCreated } from './create-playtest-dialog.tsx'
import type { PlaytestDialogProps } from './create-playtest-dialog.tsx'
import { PlaytestVisibility } from './playtest-visibility.tsx'
import { RepetitionFields } from './repetition-fields.tsx'
import { emptyPlan, findErrors, startOf, toSchedule } from './schedule.ts'
import { TimeFields } from './time-fields.tsx'

/** Schedules one playtest or a series. The backend starts and ends them. */
export function CreateScheduledPlaytestDialog({ channel, onClose }: PlaytestDialogProps) {
  const { namespace } = useMember()
  const [plan, setPlan] = useState(emptyPlan)
  const [isTried, setIsTried] = useState(false)
  const [takenName, setTakenName] = useState<string | null>(null)
  const [isStartOver, setIsStartOver] = useState(false)
  const [isPickingStart, setIsPickingStart] = useState(false)
  const { refuseIfFull } = useChannelLimits()
  const readSubscribedAgain = useReadSubscribedAgain()
  const creating = useCreateScheduledPlaytest()
  const readAgain = useReadChannelAgain()
  const openChannel = useOpenChannel()
  const notify = useNotify()

  const isTaken = takenName !== null && plan.channelName === takenName
  const errors = findErrors(plan, { isTried })
  const change = (part: Partial<typeof plan>) => setPlan((current) => ({ ...current, ...part }))

  function create() {
    setIsTried(true)
    if (Object.keys(findErrors(plan, { isTried: true })).length > 0) return
    if (refuseIfFull('playtest', 'playtest')) return
    if (startOf(plan)! < new Date()) return setIsStartOver(true)
    void creating.mutate(
      { namespace, channel, bodyParams: toSchedule(plan, channel) },
      {
        onSuccess: finish,
        onError(failure) {
          if (extractServiceErrorCode(failure.error) === SCHEDULE_EXISTS) setTakenName(plan.channelName)
          else notify.failure(failure)
          void readAgain(channel)
        },
      },
    )
  }

  function finish({ name, game_id, playtest_id }: ScheduledPlaytest) {
    notify.success(describeCreated(name), CREATED_MS)
    void readSubscribedAgain({ namespace, gameId: game_id })
    // The backend may create the channel only shortly before the first playtest.
    if (playtest_id) openChannel({ id: playtest_id, game_id, type: 'playtest', archived: false })
    onClose()
  }

  return (
    <>
      <FormDialog
        title={t('createScheduledPlaytestDialog.title')}
        action={t('common.create')}
        onAction={isTaken || Object.keys(errors).length > 0 ? undefined : create}
        isBusy={creating.isLoading}
        onClose={onClose}
      >
        <PlaytestVisibility channel={channel} />
        <ChannelNameInput
          value={plan.channelName}
          onChange={(channelName) => change({ channelName })}
          maxLength={CHANNEL_NAME_MAXLENGTH}
          errorMessage={
            isTaken
              ? t('AppComponent.playtest.scheduledPlaytest.error.alreadyExist')
              : (errors.channelName ?? null)
          }
        />
        <DescriptionInput
          value={plan.description ?? ''}
          onChange={(description) => change({ description })}
        />
        <TimeFields
          plan={plan}
          errors={errors}
          onChange={change}
          isPickingStart={isPickingStart}
          setIsPickingStart={setIsPickingStart}
        />
        <LineDivider />
        <RepetitionFields channel={channel} plan={plan} errors={errors} onChange={change} />
      </FormDialog>
      {isStartOver && (
        <FormDialog
          isQuestion
          title={t('AppComponent.playtest.scheduledPlaytest.error.title')}
          action={t('common.edit')}
          onAction={() => {
            setIsStartOver(false)
            setIsPickingStart(true)
          }}
          onClose={() => setIsStartOver(false)}
        >
          {t('AppComponent.playtest.scheduledPlaytest.error.body')}
        </FormDialog>
      )}
    </>
  )
}
