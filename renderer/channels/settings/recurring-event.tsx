/*
 * Tells in words how a channel's scheduled playtest repeats, and lets the user remove it after a
 * question. ScheduledPlaytestDetail loads the schedule by its id, reads a rule from it and prints
 * the texts of that rule; its button only raises a flag that mounts RemoveRecurringEventDialog.
 * That dialog sends the deletion, and success and failure both end in onEnded, which is the
 * onClose given to the outer component. Dismissing the question merely lowers the flag.
 */
import { useQueryClient } from '@tanstack/react-query'
import clsx from 'clsx'
import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useAnswer } from '../../foundation/backend/backend.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { TrashCanIcon } from '../../icons/core/core-icons.ts'
import { useChannelDetail } from '../../page-shell/data/channels.ts'
import { useDeleteScheduledPlaytest, useGetScheduledPlaytestDetail } from '../../page-shell/data/playtests.ts'
import { t } from '../../texts/texts.ts'
import { Button, ButtonVariant, FormDialog, LoadingState } from '../../widgets/screen/screen.ts'
import { getRecurrenceText, isOnce, readSchedule } from '../recurrence/recurrence.ts'
import { Section } from './section.tsx'
import styles from './settings.module.css'

interface ScheduledPlaytestDetailProps {
  channel: ChannelDetail
  scheduleId: string
  /** Called when removing the event has worked or failed, to close the settings too. */
  onClose(): void
}

/** Describes how the playtests of this channel's builds repeat. Shows nothing for a single playtest. */
export function ScheduledPlaytestDetail({ channel, scheduleId, onClose }: ScheduledPlaytestDetailProps) {
  const { namespace } = useMember()
  const [isRemoving, setIsRemoving] = useState(false)
  const { data: schedule, error } = useAnswer(useGetScheduledPlaytestDetail(), {
    namespace,
    gameId: channel.game_id,
    scheduleId,
  })
  // Tested before the missing schedule: a failed first load has no data either, and in the other
  // order it would show the loading state instead of nothing. The remove button disappears along
  // with the text.
  if (error) return null
  if (!schedule) return <LoadingState />
  const rule = readSchedule(schedule)
  // Without a readable rule, or with one that happens once, there is no repetition to describe, so
  // the button to remove it is left out as well.
  if (!rule || isOnce(rule)) return null
  // The build time below is stored in seconds and shown in hours without rounding: 7200 gives 2,
  // and 5400 gives 1.5.
  const { repetation, ends } = getRecurrenceText(rule)
  return (
    <>
      <Section title={t('AppComponent.playtest.scheduledPlaytest')}>
        <ul className={styles.facts}>
          <li>{repetation}</li>
          <li>{ends}</li>
          <li>
            Capture build time: {schedule.build_snapshot_delta_seconds / 3600} hour(s) before the playtest
            started
          </li>
          <li>
            {t('AppComponent.playtest.scheduledPlaytest.latestBuildInfo', {
              channelName: `"${channel.name}"`,
            })}
          </li>
        </ul>
      </Section>
      <div className={styles.actions}>
        <Button
          isCustomSize
          buttonVariant={ButtonVariant.text}
          className={clsx(styles.action, styles.destructive)}
          icon={<TrashCanIcon size={16} />}
          onClick={() => setIsRemoving(true)}
        >
          {t('AppComponent.channelSetting.removeReccuringEvent')}
        </Button>
        {isRemoving && (
          <RemoveRecurringEventDialog
            channel={channel}
            scheduleId={scheduleId}
            onEnded={onClose}
            onClose={() => setIsRemoving(false)}
          />
        )}
      </div>
    </>
  )
}

interface RemoveRecurringEventDialogProps extends ScheduledPlaytestDetailProps {
  /**
   * Called after the deletion has worked or failed. The inherited onClose has a narrower meaning
   * in this dialog: it only takes the question away and leaves the settings open.
   */
  onEnded(): void
}

function RemoveRecurringEventDialog(props: RemoveRecurringEventDialogProps) {
  const { channel, scheduleId, onEnded, onClose } = props
  const { namespace } = useMember()
  const client = useQueryClient()
  const { mutate, isLoading } = useDeleteScheduledPlaytest()
  const notify = useNotify()
  // The quoted name is for the two notifications. The question itself gets the bare name.
  const channelName = `"${channel.name}"`

  const remove = () =>
    void mutate(
      { namespace, gameId: channel.game_id, scheduleId },
      {
        onSuccess() {
          notify.success(
            t('createPlaytestDialog.channelSettings.removeRecurringEvent.removed', { channelName }),
          )
          // The cached channel record carries the schedule_id that makes the settings tab show
          // this event, so it has to be read again. The key names one channel, which leaves the
          // cached details of other channels alone. The result is not awaited, so onEnded follows
          // at once.
          void client.invalidateQueries({ queryKey: [...useChannelDetail.key, { channelId: channel.id }] })
          onEnded()
        },
        // A failure closes the settings too, and the notification is what remains to tell the
        // user. The cached channel is not marked as outdated in this case.
        onError() {
          notify.warn(t('createPlaytestDialog.channelSettings.removeRecurringEvent.failed', { channelName }))
          onEnded()
        },
      },
    )
  return (
    <FormDialog
      isQuestion
      title={t('AppComponent.channelSettings.removeRecurringEvent.title')}
      action={t('common.yes')}
      onAction={remove}
      isBusy={isLoading}
      dismissal={t('common.no')}
      onClose={onClose}
    >
      {t('AppComponent.channelSettings.removeRecurringEvent.body', { channelName: channel.name })}
    </FormDialog>
  )
}
