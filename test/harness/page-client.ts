/** Calls endpoints and receives publications like a page, and checks every reply against its channel table. */
import type { BareMessage, Endpoint, MappedPublication, Publication } from '../../shared/bridge/channels.ts'
import {
  listenToBareMessages,
  makeChannelSubscriber,
  makeClientEndpoint,
  makeMappedChannelSubscriber,
} from '../../shared/bridge/client.ts'
import type { PageShell } from '../../shared/bridge/page-shell.ts'
import { decode, describeMismatches } from '../../shared/core/codec.ts'
import { isLeft } from '../../shared/core/result.ts'
import { PATIENCE_MS } from '../patience.ts'

/** All payloads on a channel since the listener was added. */
export interface Heard<Payload> {
  readonly all: readonly Payload[]
  /** Resolves with the first payload, past or future, that passes the test. */
  until(isWanted?: (payload: Payload) => boolean): Promise<Payload>
  stop(): void
}

export interface PageClient {
  ask<Argument, Reply>(endpoint: Endpoint<Argument, Reply>, argument: Argument): Promise<Reply>
  hear<Payload>(publication: Publication<Payload>): Heard<Payload>
  hearBare<Payload>(message: BareMessage<Payload>): Heard<Payload>
  watch<Payload>(publication: MappedPublication<Payload>, id: string): Heard<Payload>
}

/** Collects the payloads that `listen` passes on. */
export function makeHeard<Payload>(what: string, listen: (hear: (payload: Payload) => void) => () => void) {
  const all: Payload[] = []
  const waiting = new Set<(payload: Payload) => void>()
  const stop = listen((payload) => {
    all.push(payload)
    for (const check of waiting) check(payload)
  })
  const until = (isWanted: (payload: Payload) => boolean = () => true): Promise<Payload> =>
    new Promise((resolve, reject) => {
      const known = all.find(isWanted)
      if (known !== undefined) return resolve(known)
      const end = () => {
        clearTimeout(timer)
        waiting.delete(check)
      }
      const timer = setTimeout(() => {
        end()
        reject(new Error(`${what}: timed out, last received ${JSON.stringify(all.slice(-5))}`))
      }, PATIENCE_MS)
      const check = (payload: Payload) => {
        if (!isWanted(payload)) return
        end()
        resolve(payload)
      }
      waiting.add(check)
    })
  return { all, until, stop }
}

export function makePageClient(shell: PageShell): PageClient {
  return {
    async ask(endpoint, argument) {
      const reply = decode(endpoint.reply, await makeClientEndpoint(shell, endpoint)(argument))
      if (isLeft(reply)) throw new Error(`${endpoint.name} replied\n${describeMismatches(reply.left)}`)
      return reply.right
    },
    hear: (publication) =>
      makeHeard(publication.channel, (hear) =>
        makeChannelSubscriber(shell, publication).events.subscribe('message', hear),
      ),
    hearBare: (message) => makeHeard(message.channel, (hear) => listenToBareMessages(shell, message, hear)),
    watch: (publication, id) =>
      makeHeard(`${publication.publishChannel} ${id}`, (hear) => {
        const subscriber = makeMappedChannelSubscriber(shell, publication)
        subscriber.subscribe(id, hear)
        return () => subscriber.unsubscribe(id, hear)
      }),
  }
}
