/**
 * The channels between the main process and the page. Each feature declares its channels, with the types of their
 * messages, in one table that both processes use:
 *
 *   export const AutostartManagerChannels = channelTable('/module/AutostartManager', {
 *     set: endpoint(boolean),                  // returns nothing
 *     isEnabled: endpoint(nothing, boolean),
 *     onChange: publication(boolean),
 *   })
 *
 * The wire names come from the keys: "/module/AutostartManager/bridge/set", "…/pubsub/onChange".
 */
import { nothing } from '../core/codec.ts'
import type { Codec } from '../core/codec.ts'

/** A request with one argument and one reply. The main process rejects arguments of the wrong type. */
export interface Endpoint<Argument, Reply> {
  readonly kind: 'endpoint'
  readonly name: string
  readonly argument: Codec<Argument>
  readonly reply: Codec<Reply>
}

/** A value that doesn't change after the main process has started. Reading it blocks the page. */
export interface SyncObject<Value> {
  readonly kind: 'sync object'
  readonly name: string
  readonly value: Codec<Value>
}

/** Messages from the main process to one or all pages, and from pages to the main process. */
export interface Publication<Payload> {
  readonly kind: 'publication'
  readonly channel: string
  readonly payload: Codec<Payload>
}

/** Messages about one resource. Only pages that are subscribed to its id receive them. */
export interface MappedPublication<Payload> {
  readonly kind: 'mapped publication'
  readonly subscribeChannel: string
  readonly publishChannel: string
  readonly payload: Codec<Payload>
}

/** A message to one page, sent without the envelope that publications have. */
export interface BareMessage<Payload> {
  readonly kind: 'bare message'
  readonly channel: string
  readonly payload: Codec<Payload>
}

// Tables contain channels of every type. Neither `never` nor `unknown` would work for both arguments and replies.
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
  /** The path of endpoints below the root. Usually "bridge". */
  requests?: string
  /** The path of messages below the root. Usually "pubsub". */
  messages?: string
}

/** A channel declaration. `channelTable` calls it with the name. */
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

/** For the few channels whose wire name differs from their key. */
export const named =
  <C extends BridgeChannel>(name: string, line: Line<C>): Line<C> =>
  (_key, places) =>
    line(name, places)

/** An omitted argument or reply means null. */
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

/** For the key `activity`, pages subscribe on "subscribeActivity" and get their messages on "publishActivity". */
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
