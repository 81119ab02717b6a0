/**
 * The main side of the bridge, the only connection between a page and the services of the main process.
 *
 * Every channel is declared before the window loads. Requests that come before their handler is bound wait for it, and
 * watch lists that come before their publisher are kept. So a page that starts quickly misses nothing.
 */
import type {
  ArgumentOf,
  ChannelTable,
  Endpoint,
  MappedPublication,
  Publication,
  ReplyOf,
  SyncObject,
} from '../../shared/bridge/channels.ts'
import { LargeArgumentChannels } from '../../shared/bridge/portions.ts'
import { makeIpcBridgeEndpointName, makeIpcSyncObjectProviderEndpointName } from '../../shared/bridge/wire.ts'
import { decode, describeMismatchPaths, nothing } from '../../shared/core/codec.ts'
import { isLeft } from '../../shared/core/result.ts'
import type { MessageChannel, Page } from '../shell/shell.ts'
import { makeMappedPublisher } from './mapped-publisher.ts'
import type { MappedPublisher } from './mapped-publisher.ts'
import { makeParcels } from './parcels.ts'
import { makePublisher } from './publisher.ts'
import type { Publisher } from './publisher.ts'
import { makeWatchLists } from './watch-lists.ts'
import type { WatchLists } from './watch-lists.ts'

/** A handler may return anything when its endpoint replies with nothing: the value isn't sent to the page. */
type AnswerOf<Reply> = [Reply] extends [null] ? unknown : Reply | Promise<Reply>
export type EndpointHandler<Argument, Reply> = (argument: Argument, from: Page) => AnswerOf<Reply>

/** One handler for each endpoint of a table. Publications have none. */
export type EndpointHandlers<Table extends ChannelTable> = {
  [Key in keyof Table as Table[Key] extends { kind: 'endpoint' } ? Key : never]: EndpointHandler<
    ArgumentOf<Table[Key]>,
    ReplyOf<Table[Key]>
  >
}

export interface MainBridge {
  declare(table: ChannelTable): void
  /** From now on, requests to endpoints without a handler fail instead of waiting. */
  endDeclarations(): void
  makeIpcBridgeServerEndpoint<Argument, Reply>(
    endpoint: Endpoint<Argument, Reply>,
    handler: EndpointHandler<Argument, Reply>,
  ): void
  bindEndpoints<Table extends ChannelTable>(table: Table, handlers: EndpointHandlers<Table>): void
  makeIpcSyncObjectProvider<Value>(object: SyncObject<Value>, value: Value): void
  makePublisher<Payload>(publication: Publication<Payload>): Publisher<Payload>
  makeMappedPublisher<Payload>(publication: MappedPublication<Payload>): MappedPublisher<Payload>
}

type AnyHandler = (argument: unknown, from: Page) => unknown

export function makeMainBridge(channel: MessageChannel): MainBridge {
  const handlers = new Map<string, PromiseWithResolvers<AnyHandler>>()
  const watchLists = new Map<string, WatchLists>()
  const bound = new Set<string>()
  const parcels = makeParcels()

  function declareEndpoint({ name }: Endpoint<unknown, unknown>): void {
    if (handlers.has(name)) return
    const handler = Promise.withResolvers<AnyHandler>()
    handler.promise.catch(() => {})
    handlers.set(name, handler)
    channel.handle(makeIpcBridgeEndpointName(name), async (argument, from) =>
      (await handler.promise)(argument, from),
    )
  }

  function declareWatchLists(subscribeChannel: string): WatchLists {
    const known = watchLists.get(subscribeChannel)
    if (known) return known
    const lists = makeWatchLists(channel, subscribeChannel)
    watchLists.set(subscribeChannel, lists)
    return lists
  }

  const bridge: MainBridge = {
    declare(table) {
      for (const entry of Object.values(table)) {
        if (entry.kind === 'endpoint') declareEndpoint(entry)
        if (entry.kind === 'mapped publication') declareWatchLists(entry.subscribeChannel)
      }
    },
    endDeclarations() {
      for (const [name, handler] of handlers) {
        if (!bound.has(name)) handler.reject(new Error(`No handler registered for '${name}'`))
      }
    },
    makeIpcBridgeServerEndpoint(endpoint, handler) {
      if (bound.has(endpoint.name)) throw new Error(`'${endpoint.name}' is bound twice`)
      // Fail at once. Otherwise only a request that comes before the binding would fail, and the feature's own tests
      // never send one.
      const declared = handlers.get(endpoint.name)
      if (!declared) throw new Error(`'${endpoint.name}' is missing from the channel table of its feature`)
      bound.add(endpoint.name)
      const answersNothing = endpoint.reply === nothing
      declared.resolve(async (argument, from) => {
        const decoded = decode(endpoint.argument, argument)
        if (isLeft(decoded)) {
          throw new Error(`Invalid argument for '${endpoint.name}'\n${describeMismatchPaths(decoded.left)}`)
        }
        const answer: unknown = await (handler as AnyHandler)(decoded.right, from)
        return answersNothing ? null : answer
      })
    },
    bindEndpoints(table, tableHandlers) {
      for (const [key, handler] of Object.entries(tableHandlers)) {
        const endpoint = table[key]
        if (endpoint?.kind === 'endpoint') {
          bridge.makeIpcBridgeServerEndpoint(endpoint, handler as AnyHandler)
        }
      }
    },
    makeIpcSyncObjectProvider({ name }, value) {
      channel.provideSync(makeIpcSyncObjectProviderEndpointName(name), value)
    },
    makePublisher: (publication) => makePublisher(channel, publication),
    makeMappedPublisher: (publication) =>
      makeMappedPublisher(declareWatchLists(publication.subscribeChannel), publication.publishChannel),
  }
  bridge.declare(LargeArgumentChannels)
  bridge.bindEndpoints(LargeArgumentChannels, {
    add: parcels.add,
    async ask({ parcel, name }, from) {
      const argument = parcels.take(parcel, from)
      const handler = handlers.get(name)
      if (!handler) throw new Error(`No handler registered for '${name}'`)
      return (await handler.promise)(argument, from)
    },
  })
  return bridge
}
