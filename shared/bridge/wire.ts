/** The message formats between the main process and its pages. */
import { anything, list, literal, record, text } from '../core/codec.ts'
import type { Codec } from '../core/codec.ts'

export const makeIpcBridgeEndpointName = (name: string): string =>
  `UNIQUE_ASYNC_OBJECT_PROVIDER_PREFIX-${name}`

export const makeIpcSyncObjectProviderEndpointName = (name: string): string =>
  `UNIQUE_ASYNC_BRIDGE_PREFIX-${name}`

export interface Message<Payload> {
  t: 'm'
  m: Payload
}

export const MessageCodec = <Payload>(payload: Codec<Payload>): Codec<Message<Payload>> =>
  record({ t: literal('m'), m: payload }, 'Message') as unknown as Codec<Message<Payload>>

export const createMessage = (payload: unknown): string => JSON.stringify({ t: 'm', m: payload ?? null })

const AnyMessageCodec = record({ t: literal('m'), m: anything })

/** Returns null if the text is no message. The payload is wrapped in a record, because it may itself be null. */
export function readEnvelope(received: unknown): { payload: unknown } | null {
  if (typeof received !== 'string') return null
  try {
    const envelope: unknown = JSON.parse(received)
    return AnyMessageCodec.is(envelope) && 'm' in envelope ? { payload: envelope.m } : null
  } catch {
    return null
  }
}

/** Reported when a channel receives something that is not one of its messages. */
export class UnknownTypeError {
  readonly name = 'UnknownTypeError'
}

/** The ids of all resources that a page is subscribed to. */
export const SubscriptionPayloadCodec = list(text, 'SubscriptionPayload')

export interface MappedPayload<Payload> {
  id: string
  payload: Payload
}

export const PublishPayloadCodec = <Payload>(payload: Codec<Payload>): Codec<MappedPayload<Payload>> =>
  record({ id: text, payload }, 'PublishPayload') as unknown as Codec<MappedPayload<Payload>>

export const makePayload = <Payload>(id: string, payload: Payload): MappedPayload<Payload> => ({
  id,
  payload,
})
