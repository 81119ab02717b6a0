/**
 * A feature's channel table names everything that crosses between its main side and the page, with the types
 * of what travels. Both processes derive their ends from the one table:
 *
 *   export const AutostartManagerChannels = {
 *     setAutostart: endpoint('/module/AutostartManager/bridge/setAutostart', boolean, nothing),
 *   }
 */
import type { Codec } from '../core/codec.ts'

/** A request with exactly one argument and one reply. The main side refuses arguments that do not match. */
export interface Endpoint<Argument, Reply> {
  readonly kind: 'endpoint'
  readonly name: string
  readonly argument: Codec<Argument>
  readonly reply: Codec<Reply>
}

/** A value that is fixed when the main process starts; reading it blocks the page. */
export interface SyncObject<Value> {
  readonly kind: 'sync object'
  readonly name: string
  readonly value: Codec<Value>
}

/** Messages to one page or to all, and from pages to the main process. */
export interface Publication<Payload> {
  readonly kind: 'publication'
  readonly channel: string
  readonly payload: Codec<Payload>
}

/** Messages about one resource, sent only to the pages that watch its id. */
export interface MappedPublication<Payload> {
  readonly kind: 'mapped publication'
  readonly subscribeChannel: string
  readonly publishChannel: string
  readonly payload: Codec<Payload>
}

/** A message to one page as it is, without the envelope of a publication. */
export interface BareMessage<Payload> {
  readonly kind: 'bare message'
  readonly channel: string
  readonly payload: Codec<Payload>
}

// Tables hold channels of every type; `never` and `unknown` would each rule out one direction.
// oxlint-disable-next-line typescript/no-explicit-any
type Any = any
export type Channel =
  | Endpoint<Any, Any>
  | SyncObject<Any>
  | Publication<Any>
  | MappedPublication<Any>
  | BareMessage<Any>
export type ChannelTable = Readonly<Record<string, Channel>>

export type ArgumentOf<C> = C extends Endpoint<infer Argument, Any> ? Argument : never
export type ReplyOf<C> = C extends Endpoint<Any, infer Reply> ? Reply : never
export type PayloadOf<C> =
  C extends Publication<infer P> ? P : C extends MappedPublication<infer P> ? P : never

export const endpoint = <Argument, Reply>(
  name: string,
  argument: Codec<Argument>,
  reply: Codec<Reply>,
): Endpoint<Argument, Reply> => ({ kind: 'endpoint', name, argument, reply })

export const syncObject = <Value>(name: string, value: Codec<Value>): SyncObject<Value> => ({
  kind: 'sync object',
  name,
  value,
})

export const publication = <Payload>(channel: string, payload: Codec<Payload>): Publication<Payload> => ({
  kind: 'publication',
  channel,
  payload,
})

export const bareMessage = <Payload>(channel: string, payload: Codec<Payload>): BareMessage<Payload> => ({
  kind: 'bare message',
  channel,
  payload,
})

export const mappedPublication = <Payload>(
  channels: { subscribeChannel: string; publishChannel: string },
  payload: Codec<Payload>,
): MappedPublication<Payload> => ({ kind: 'mapped publication', ...channels, payload })
