import { ExtendedFetchErrorsHelper } from '../../shared/request/failures.ts'
import { StatusCodes } from '../../shared/request/status-codes.ts'
import type { GameKey } from '../foundation/backend/backend.ts'
import { TOAST_MS, useNotify } from '../foundation/overlay/overlay.ts'
import { useJoinChannel } from '../page-shell/data/channels.ts'
import { useSubscribedEvent, useWebSocketRequest } from '../page-shell/events/events.ts'
import { useReadSubscribedAgain } from '../page-shell/shared-state/subscribed-channels.ts'
import { t } from '../texts/texts.ts'
import { Button, ThreeDotsLoading } from '../widgets/screen/screen.ts'
import styles from './notifications.module.css'

interface InvitationActionsProps extends GameKey {
  eventId: string
  channelId: string
  userId: string
  onSuccess(): void
}

/** The buttons that accept or decline an invitation to a channel. Accepting means to follow the channel. */
export function InvitationActions(props: InvitationActionsProps) {
  const { eventId, channelId, userId, gameId, namespace, onSuccess } = props
  const notify = useNotify()
  const { userEvent } = useSubscribedEvent()
  const readSubscribedAgain = useReadSubscribedAgain()
  const joining = useJoinChannel()
  const answering = useWebSocketRequest({
    onSuccess: () => userEvent?.fetchHistory(),
    onError: (_, message) => notify.warn(message, TOAST_MS),
  })

  // An answered invitation looks unanswered until it is reloaded, so its buttons are hidden at once.
  const isAnswered = answering.isLoading || answering.response !== null

  const answer = () =>
    void answering.request('createEventUserStatus', {
      payload: { event_id: eventId, read_at: new Date().toISOString(), user_id: userId },
    })

  function subscribe() {
    void joining.mutate(
      { namespace, gameId, channelId },
      {
        onSuccess({ isNew }) {
          if (isNew) notify.success(t('AppComponent.discovery.joinChannelSuccess'), TOAST_MS)
          answer()
          void readSubscribedAgain({ namespace, gameId })
          onSuccess()
        },
        onError(failure) {
          notify.failure(failure, TOAST_MS)
          // The channel was deleted, so the invitation is done.
          if (ExtendedFetchErrorsHelper.matchHTTPError(failure.error, StatusCodes.NOT_FOUND)) answer()
        },
      },
    )
  }

  return (
    <div className={styles.actions}>
      {joining.isLoading || isAnswered ? (
        <ThreeDotsLoading loadingSize="sm" />
      ) : (
        <>
          <Button buttonSize="small" onClick={subscribe}>
            {t('common.subscribe')}
          </Button>
          <Button buttonVariant="secondary" buttonSize="small" onClick={answer}>
            {t('AppComponent.notificationPanel.decline')}
          </Button>
        </>
      )}
    </div>
  )
}
