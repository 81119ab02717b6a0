import type { TypeOf } from '../../../shared/core/codec.ts'
import type { EventSocket } from './event-socket.ts'
import { makeEventStream, WHOLE_LIST } from './event-stream.ts'
import type { EventFilter, EventStream } from './event-stream.ts'
import { AnyEventCodec, HistoryCodec, InvitationPayloadCodec } from './messages.ts'

type Invitation = TypeOf<typeof InvitationPayloadCodec> & { is_read?: boolean }
type History = EventStream<Invitation>['messageHistories']
/** Null while the list loads. */
type UnreadIds = ReadonlySet<string> | null

export interface Invitations extends EventStream<Invitation> {
  fetchHistory(): void
}

interface InvitationsOptions extends Pick<Invitations, 'fetchHistory'> {
  userId: string
  filter: EventFilter
  onChange(): void
}

/** Returns null until both lists are loaded. With only the first one, every invitation would count as read. */
function markRead(history: History, unread: UnreadIds): History {
  if (!history || !unread) return null
  const data = history.data.map((event) => ({
    ...event,
    payload: { ...event.payload, is_read: !unread.has(event.id) },
  }))
  return { data }
}

/** Invitations to channels. The service has a separate list of those that the member hasn't read. */
export function makeInvitations(socket: EventSocket, options: InvitationsOptions) {
  const { userId, filter, fetchHistory, onChange } = options
  const stream = makeEventStream(socket, { payload: InvitationPayloadCodec, onChange: show })
  let unread: UnreadIds = null
  /**
   * The two lists from which `shown` was made. While they stay the same, so does `shown.messageHistories`, which saves
   * screens from rendering again.
   */
  let shownOf: { history: History; unread: UnreadIds } = { history: null, unread }
  let shown: Invitations = { ...stream.get(), fetchHistory }

  function show(): void {
    const { messageHistories: history, isLoading, ...rest } = stream.get()
    const isSame = shownOf.history === history && shownOf.unread === unread
    const messageHistories = isSame ? shown.messageHistories : markRead(history, unread)
    shownOf = { history, unread }
    shown = { ...rest, messageHistories, isLoading: isLoading || (history !== null && !unread), fetchHistory }
    onChange()
  }

  /** With a user id in the request, the service lists only what this member hasn't read. */
  async function readUnread(): Promise<void> {
    const question = { limit: WHOLE_LIST, offset: 0, user_id: userId, filters: [filter] }
    const { payload } = await socket.ask('listHistoryEvent', question)
    const events = HistoryCodec.is(payload) ? payload.data.filter(AnyEventCodec.is) : []
    unread = new Set(events.map(({ id }) => id))
    show()
  }

  return {
    get: () => shown,
    start(): void {
      stream.start(filter)
      void readUnread()
    },
    readAgain(): void {
      void stream.readAgain()
      void readUnread()
    },
    stop: stream.stop,
    take: stream.take,
  }
}
