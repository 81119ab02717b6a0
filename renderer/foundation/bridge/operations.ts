/** A proxy's members, derived from the channel tables. Pages outside the hub may hold them, but cannot use them. */
import type { ChannelTable, MappedPublication, Publication } from '../../../shared/bridge/channels.ts'
import type { BridgeOperations, MappedSubscriber, Subscriber } from '../../../shared/bridge/client.ts'
import { makeIpcBridgeClientEndpoint, makeMappedSubscriber, makeSubscriber } from './bridge.ts'

/** One operation for each endpoint of a table. Each takes exactly one argument: null when it needs none. */
export function makeBridgeOperations<Table extends ChannelTable>(table: Table): BridgeOperations<Table> {
  const operations = Object.entries(table).flatMap(([key, channel]) =>
    channel.kind === 'endpoint'
      ? [[key, async (argument: unknown) => makeIpcBridgeClientEndpoint(channel)(argument)]]
      : [],
  )
  return Object.fromEntries(operations) as BridgeOperations<Table>
}

// Publications take and give their payload, so only `any` holds those of every type.
// oxlint-disable-next-line typescript/no-explicit-any
type Streams = Readonly<Record<string, Publication<any> | MappedPublication<any>>>

export type BridgeSubscribers<Named extends Streams> = {
  readonly [Name in keyof Named]: Named[Name] extends Publication<infer Payload>
    ? Subscriber<Payload>
    : Named[Name] extends MappedPublication<infer Payload>
      ? MappedSubscriber<Payload>
      : never
}

/** A subscriber for each publication, listening from the first time that it is read. */
export function makeBridgeSubscribers<Named extends Streams>(streams: Named): BridgeSubscribers<Named> {
  const subscribers = {}
  for (const [name, stream] of Object.entries(streams)) {
    const get = () => (stream.kind === 'publication' ? makeSubscriber(stream) : makeMappedSubscriber(stream))
    Object.defineProperty(subscribers, name, { get, enumerable: true })
  }
  return subscribers as BridgeSubscribers<Named>
}
