import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { decodeJson } from '../../../shared/core/codec.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { networkErrorLogger, reportTo } from '../../foundation/logging/page-logger.ts'
import { RECONNECT_ATTEMPTS, RECONNECT_INTERVAL } from '../../foundation/vocabulary/constants.ts'
import { isLiveEvent, StreamMessageCodec } from './messages.ts'
import type { AnyEvent, EventResponse, RequestFunction } from './messages.ts'

export interface EventSocket {
  readonly events: BaseAppEvent<{ open: null; close: null; event: AnyEvent }>
  /** Connects, and reconnects after failures, until the returned function is called. */
  open(): Unsubscribe
  isOpen(): boolean
  /**
   * Requests without a connection wait for the next one. Those that the last connection left unanswered are sent
   * again. Requests with the same id all resolve with the first reply.
   */
  ask(func: RequestFunction, payload: object, id?: string): Promise<EventResponse>
}

interface Question extends PromiseWithResolvers<EventResponse> {
  messages: string[]
}

interface EventSocketOptions {
  /** Called for each connection, since the token in the address expires. Returns null while nobody is signed in. */
  findAddress(): Promise<string | null>
  clock?: Clock
}

/** The address contains the member's token, so it must not get into any log, not even within an error. */
export function makeEventSocket({ findAddress, clock = systemClock }: EventSocketOptions): EventSocket {
  const events: EventSocket['events'] = new BaseAppEvent()
  const questions = new Map<string, Question>()
  let connection: WebSocket | null = null

  function receive(text: string): void {
    const message = decodeJson(StreamMessageCodec, text)
    if (message?.type === 'response') {
      questions.get(message.id)?.resolve(message)
      questions.delete(message.id)
    } else if (message && isLiveEvent(message)) {
      events.emit('event', message)
    }
  }

  /** Returns a function that closes the connection. `onEnd` is called only if the connection ends by itself. */
  function connect(address: string, onOpen: () => void, onEnd: (close: CloseEvent) => void): Unsubscribe {
    const socket = new WebSocket(address)
    const lose = () => {
      if (connection !== socket) return
      connection = null
      events.emit('close', null)
    }
    socket.onopen = () => {
      connection = socket
      for (const message of [...questions.values()].flatMap(({ messages }) => messages)) socket.send(message)
      onOpen()
      events.emit('open', null)
    }
    socket.onmessage = ({ data }) => receive(String(data))
    socket.onerror = () => reportTo('[events] / socket')('The connection to the event service has failed')
    socket.onclose = (close) => {
      lose()
      onEnd(close)
    }
    return () => {
      socket.onopen = socket.onmessage = socket.onerror = socket.onclose = null
      lose()
      socket.close()
    }
  }

  function open(): Unsubscribe {
    let stopWork: Unsubscribe = () => {}
    let failures = 0
    let isStopped = false

    async function findAndConnect(): Promise<void> {
      const address = await findAddress()
      if (isStopped || !address) return
      stopWork = connect(address, () => (failures = 0), retry)
    }
    const begin = () => void findAndConnect().catch(reportTo('[events] / connect'))
    function retry({ reason, code, type }: CloseEvent): void {
      networkErrorLogger({ info: '[WebSocketController] / shouldReconnect', reason, code, type })
      if (failures === RECONNECT_ATTEMPTS) {
        networkErrorLogger({ info: '[WebSocketController] / onReconnectStop', numAttempts: failures })
        stopWork = beginWhenMemberReturns()
        return
      }
      failures++
      stopWork = clock.after(RECONNECT_INTERVAL, begin)
    }
    /**
     * After the last attempt, it connects again when the network or the member comes back. Otherwise members would
     * have to restart the hub.
     */
    function beginWhenMemberReturns(): Unsubscribe {
      const signs = ['online', 'focus']
      const stop = () => signs.forEach((sign) => window.removeEventListener(sign, again))
      const again = () => {
        stop()
        failures = 0
        begin()
      }
      signs.forEach((sign) => window.addEventListener(sign, again))
      return stop
    }

    begin()
    return () => {
      isStopped = true
      stopWork()
    }
  }

  return {
    events,
    open,
    isOpen: () => connection !== null,
    ask(func, payload, id = crypto.randomUUID()) {
      const question: Question = questions.get(id) ?? { ...Promise.withResolvers(), messages: [] }
      const message = JSON.stringify({ func, type: 'request', id, payload })
      question.messages.push(message)
      questions.set(id, question)
      connection?.send(message)
      return question.promise
    },
  }
}
