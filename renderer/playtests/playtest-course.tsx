import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'

import { isLeft } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { ChannelPlaytestState } from '../../shared/api/channels/records.ts'
import type { ChannelDetail, ChannelPlaytest } from '../../shared/api/channels/records.ts'
import {
  ArchiveChannelDialog,
  useEditChannel,
  useOpenChannel,
} from '../channels/channel-frame/channel-frame.tsx'
import type { OpenChannel } from '../channels/channel-frame/channel-frame.tsx'
import { useAnswer } from '../foundation/backend/backend.ts'
import { useDidUpdate, useTask } from '../foundation/hooks/hooks.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { isAdminUser, isPowerUser } from '../foundation/roles/roles.ts'
import { useMember } from '../foundation/state/state.ts'
import { useChannelDetail } from '../page-shell/data/channels.ts'
import {
  useGetScheduledPlaytestDetail,
  useStartPlaytest,
  useStopPlaytest,
} from '../page-shell/data/playtests.ts'
import { useReadSubscribedAgain } from '../page-shell/shared-state/subscribed-channels.ts'
import { t } from '../texts/texts.ts'
import { PlaytestAlert } from './alert/playtest-alert.tsx'
import styles from './playtests.module.css'

function useCourse({ channel, tracks }: OpenChannel, { state }: ChannelPlaytest) {
  const { namespace } = useMember()
  const client = useQueryClient()
  const starting = useStartPlaytest()
  const stopping = useStopPlaytest()
  const readSubscribedAgain = useReadSubscribedAgain()
  const notify = useNotify()
  const { isBusy: isMovingOn, run } = useTask()
  const asked = { namespace, gameId: channel.game_id, channelId: channel.id }

  const readAgain = () =>
    client.invalidateQueries({ queryKey: [...useChannelDetail.key, { channelId: channel.id }] })
  useDidUpdate(() => {
    // The sidebar groups playtests by state.
    void readSubscribedAgain({ namespace, gameId: channel.game_id })
    // A scheduled playtest gets its tracks when it becomes upcoming.
    tracks.readAgain()
  }, [state])

  /** Stays busy until the new state shows. Otherwise a second press would send the same request again. */
  const moveOn = (send: (now: string) => Promise<Result<unknown, unknown> | null>, failure: string) =>
    run(async () => {
      const result = await send(new Date().toISOString())
      if (result && isLeft(result)) notify.warn(failure)
      // Also after an error: a colleague, or the schedule, may have changed the state.
      await readAgain()
    })
  return {
    start: () =>
      moveOn(
        (start_time) => starting.mutate({ ...asked, bodyParams: { start_time } }),
        t('playtestPage.toastMessage.errorStartPlaytest'),
      ),
    stop: () =>
      moveOn(
        (end_time) => stopping.mutate({ ...asked, bodyParams: { end_time } }),
        t('playtestPage.toastMessage.errorStopPlaytest'),
      ),
    readAgain,
    isMovingOn,
  }
}

interface PlaytestCourseProps {
  open: OpenChannel
  playtest: ChannelPlaytest
}

/** Shows the playtest's state, with buttons to start, stop and archive it. */
export function PlaytestCourse({ open, playtest }: PlaytestCourseProps) {
  const { channel, isSubscribed } = open
  const { namespace, user } = useMember()
  const { start, stop, readAgain, isMovingOn } = useCourse(open, playtest)
  const [isArchiving, setIsArchiving] = useState(false)
  const { game_id: gameId, schedule_id: scheduleId } = channel
  const schedule = useAnswer(useGetScheduledPlaytestDetail(), scheduleId && { namespace, gameId, scheduleId })

  const actions: Partial<Record<string, () => void>> = {
    upcoming: start,
    in_progress: stop,
    completed: () => setIsArchiving(true),
  }
  const hasAhead =
    playtest.state === ChannelPlaytestState.upcoming || playtest.state === ChannelPlaytestState.in_progress
  return (
    <div className={styles.course}>
      <PlaytestAlert
        playtest={playtest}
        hasSchedule={Boolean(scheduleId)}
        isArchived={channel.archived}
        isUserAllowed={isPowerUser(user.roles)}
        isAdminOrCreator={isAdminUser(user.roles) || channel.created_by === user.userId}
        isFetchingScheduleDetail={schedule.isFetching}
        isLoading={isMovingOn}
        // The default channel cannot be archived.
        disabled={!isSubscribed || (channel.is_default && !hasAhead)}
        onClick={() => actions[playtest.state]?.()}
        onCountdownFinish={readAgain}
      />
      {isArchiving && <ArchivePlaytest channel={channel} onClose={() => setIsArchiving(false)} />}
    </div>
  )
}

function ArchivePlaytest({ channel, onClose }: { channel: ChannelDetail; onClose(): void }) {
  const { edit, isLoading } = useEditChannel()
  const openChannel = useOpenChannel()
  const notify = useNotify()
  const archive = () =>
    edit(
      channel,
      { begun: { archived: false }, wanted: { archived: true } },
      {
        onSuccess(archived) {
          notify.success(t('playtestPage.toastMessage.archived'))
          onClose()
          openChannel(archived)
        },
        onError: () => notify.warn(t('playtestPage.tostMessage.archivedError')),
      },
    )
  return (
    <ArchiveChannelDialog
      channelName={channel.name}
      isBusy={isLoading}
      onSubmit={archive}
      onClose={onClose}
    />
  )
}
