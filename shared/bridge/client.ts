/** The page's ends of the channels, over whatever connects the page to the main process. */
import { BaseAppEvent } from '../core/events.ts'
import type { Unsubscribe } from '../core/events.ts'
import type {
  ArgumentOf,
  BareMessage,
  ChannelTable,
  Endpoint,
  MappedPublication,
  Publication,
  ReplyOf,
  SyncObject,
} from './channels.ts'
import type { PageShell } from './page-shell.ts'
import {
  createMessage,
  makeIpcBridgeEndpointName,
  makeIpcSyncObjectProviderEndpointName,
  PublishPayloadCodec,
  readMessage,
  UnknownTypeError,
} from './wire.ts'

/** One operation for each endpoint of a table; its publications are left out. */
export type BridgeOperations<Table extends ChannelTable> = {
  [Key in keyof Table as Table[Key] extends { kind: 'endpoint' } ? Key : never]: (
    argument: ArgumentOf<Table[Key]>,
  ) => Promise<ReplyOf<Table[Key]>>
}

export interface Subscriber<Payload> {
  events: BaseAppEvent<{ message: Payload; error: UnknownTypeError }>
  /** Sends a message of the same channel to the main process. */
  send(payload: Payload): void
}

export interface MappedSubscriber<Payload> {
  /** Watches one resource. The returned function removes the listener, but tells the main process nothing. */
  subscribe(id: string, listener: (payload: Payload) => unknown): Unsubscribe
  unsubscribe(id: string, listener: (payload: Payload) => unknown): void
  /** Tells the main process every id that is watched now. */
  updateSubscription(): void
}

/** Asks the main process; ordinary failures come back as values. There is no retry and no time-out. */
export function makeClientEndpoint<Argument, Reply>(shell: PageShell, { name }: Endpoint<Argument, Reply>) {
  const wireName = makeIpcBridgeEndpointName(name)
  return (argument: Argument) => shell.invoke(wireName, argument) as Promise<Reply>
}

export function makeSyncObjectConsumer<Value>(shell: PageShell, { name }: SyncObject<Value>) {
  const wireName = makeIpcSyncObjectProviderEndpointName(name)
  return (): unknown => shell.readSync(wireName)
}

export function makeChannelSubscriber<Payload>(
  shell: PageShell,
  { channel, payload: codec }: Publication<Payload>,
): Subscriber<Payload> {
  const events: Subscriber<Payload>['events'] = new BaseAppEvent()
  shell.on(channel, (received) => {
    const message = readMessage(received)
    if (message && codec.is(message.payload)) events.emit('message', message.payload)
    else events.emit('error', new UnknownTypeError())
  })
  return { events, send: (payload) => shell.send(channel, createMessage(payload)) }
}

export const listenToBareMessages = <Payload>(
  shell: PageShell,
  { channel, payload: codec }: BareMessage<Payload>,
  listener: (payload: Payload) => unknown,
): Unsubscribe =>
  shell.on(channel, (received) => {
    if (codec.is(received)) listener(received)
  })

export function makeMappedChannelSubscriber<Payload>(
  shell: PageShell,
  { subscribeChannel, publishChannel, payload: codec }: MappedPublication<Payload>,
): MappedSubscriber<Payload> {
  const hubs = new Map<string, BaseAppEvent<{ update: Payload }>>()
  const publicationCodec = PublishPayloadCodec(codec)

  shell.on(publishChannel, (received) => {
    if (publicationCodec.is(received)) hubs.get(received.id)?.emit('update', received.payload)
  })

  const updateSubscription = () => {
    for (const [id, hub] of hubs) if (hub.getEventListenerSet('update').size === 0) hubs.delete(id)
    shell.send(subscribeChannel, [...hubs.keys()])
  }

  return {
    updateSubscription,
    subscribe(id, listener) {
      const hub = hubs.get(id) ?? new BaseAppEvent<{ update: Payload }>()
      hubs.set(id, hub)
      const remove = hub.subscribe('update', listener)
      updateSubscription()
      return remove
    },
    unsubscribe(id, listener) {
      const hub = hubs.get(id)
      if (!hub) return
      hub.unsubscribe('update', listener)
      updateSubscription()
    },
  }
}
