import type { Event } from '../../../shared/api/crash-events/records.ts'

interface CrashEventProps {
  namespace: string
  gameId: string
  /** As the list of its issue tells it. The rest is read here. */
  event: Event
}

/** One crash with all that the player's machine has sent along. Each event gets a view of its own. */
export const CrashEvent = ({ event }: CrashEventProps) => <p>{event.exception_message}</p>
