import type { Publication } from '../../shared/bridge/channels.ts'
import { createMessage, readEnvelope, UnknownTypeError } from '../../shared/bridge/wire.ts'
import { BaseAppEvent } from '../../shared/core/events.ts'
import type { MessageChannel, Page } from '../shell/shell.ts'

export interface Publisher<Payload> {
  /** Messages that pages send on the same channel. */
  events: BaseAppEvent<{ message: { sender: Page; message: unknown }; error: UnknownTypeError }>
  send(page: Page, payload: Payload): void
  sendToAll(payload: Payload): void
}

export function makePublisher<Payload>(
  pages: MessageChannel,
  { channel }: Publication<Payload>,
): Publisher<Payload> {
  const events: Publisher<Payload>['events'] = new BaseAppEvent()
  pages.on(channel, (received, sender) => {
    const message = readEnvelope(received)
    if (message) events.emit('message', { sender, message: message.payload })
    else events.emit('error', new UnknownTypeError())
  })
  return {
    events,
    send: (page, payload) => page.send(channel, createMessage(payload)),
    sendToAll(payload) {
      const text = createMessage(payload)
      for (const page of pages.pages()) page.send(channel, text)
    },
  }
}
