/**
 * A feature's channel table names everything that crosses between its main side and the page, with the types
 * of what travels. Both processes derive their ends from the one table:
 *
 *   export const AutostartManagerChannels = channelTable('/module/AutostartManager', {
 *     set: endpoint(boolean),                  // answers nothing
 *     isEnabled: endpoint(nothing, boolean),
 *     onChange: publication(boolean),
 *   })
 *
 * A line's key is its name on the wire: "/module/AutostartManager/bridge/set", "…/pubsub/onChange".
 */
import { nothing } from '../core/codec.ts'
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
export type BridgeChannel =
  | Endpoint<Any, Any>
  | SyncObject<Any>
  | Publication<Any>
  | MappedPublication<Any>
  | BareMessage<Any>
export type ChannelTable = Readonly<Record<string, BridgeChannel>>

export type ArgumentOf<C> = C extends Endpoint<infer Argument, Any> ? Argument : never
export type ReplyOf<C> = C extends Endpoint<Any, infer Reply> ? Reply : never

interface Places {
  root: string
  /** Where the requests lie below the root, "bridge" as a rule. */
  requests?: string
  /** Where the messages lie, "pubsub" as a rule. */
  messages?: string
}

/** A channel that still waits for its name. */
export type Line<C extends BridgeChannel> = (name: string, places: Required<Places>) => C
type Lines = Record<string, Line<BridgeChannel>>

export function channelTable<Table extends Lines>(
  at: string | Places,
  lines: Table,
): { readonly [Key in keyof Table]: ReturnType<Table[Key]> } {
  const { root, requests = 'bridge', messages = 'pubsub' } = typeof at === 'string' ? { root: at } : at
  const places = { root, requests: below(root, requests), messages: below(root, messages) }
  const channels = Object.entries(lines).map(([key, line]) => [key, line(key, places)])
  return Object.fromEntries(channels) as { [Key in keyof Table]: ReturnType<Table[Key]> }
}

const below = (folder: string, name: string): string => (name === '' ? folder : `${folder}/${name}`)

/** For the few channels whose name on the wire is not their key. */
export const named =
  <C extends BridgeChannel>(name: string, line: Line<C>): Line<C> =>
  (_key, places) =>
    line(name, places)

/** What is left out of argument and reply is nothing. */
export function endpoint(): Line<Endpoint<null, null>>
export function endpoint<Argument>(argument: Codec<Argument>): Line<Endpoint<Argument, null>>
export function endpoint<Argument, Reply>(
  argument: Codec<Argument>,
  reply: Codec<Reply>,
): Line<Endpoint<Argument, Reply>>
export function endpoint(
  argument: Codec<Any> = nothing,
  reply: Codec<Any> = nothing,
): Line<Endpoint<Any, Any>> {
  return (name, { requests }) => ({ kind: 'endpoint', name: below(requests, name), argument, reply })
}

export const syncObject =
  <Value>(value: Codec<Value>): Line<SyncObject<Value>> =>
  (name, { root }) => ({ kind: 'sync object', name: below(root, name), value })

export const publication =
  <Payload>(payload: Codec<Payload>): Line<Publication<Payload>> =>
  (name, { messages }) => ({ kind: 'publication', channel: below(messages, name), payload })

export const bareMessage =
  <Payload>(payload: Codec<Payload>): Line<BareMessage<Payload>> =>
  (name, { messages }) => ({ kind: 'bare message', channel: below(messages, name), payload })

/** `activity` is watched on "subscribeActivity" and told on "publishActivity". */
export const mappedPublication =
  <Payload>(payload: Codec<Payload>, publish?: string): Line<MappedPublication<Payload>> =>
  (name, { messages }) => {
    const topic = name.charAt(0).toUpperCase() + name.slice(1)
    return {
      kind: 'mapped publication',
      subscribeChannel: below(messages, `subscribe${topic}`),
      publishChannel: below(messages, publish ?? `publish${topic}`),
      payload,
    }
  }
