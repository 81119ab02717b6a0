/** The game platform that a studio's games may also use, with its test players. */
import type { GameVantorClient, NamespaceVantorClient } from '../../shared/api/vantor/records.ts'
import { optional, record, text } from '../../shared/core/codec.ts'
import { reply } from '../http/reply.ts'
import { bodyOf, existing, onlyFor, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { perWorld } from '../world/world.ts'
import { gameOf } from './named-rows.ts'

const client = '/vantor/namespaces/{namespace}/client'
const game = '/vantor/namespaces/{namespace}/games/{gameId}'

type GameCall = Call<'namespace' | 'gameId'>

/** The platform's own error codes. */
const codes = { namespaceClient: 1180102402, gameClient: 1180202402, credentials: 1180205406 }

/**
 * Each world has its own clients and its own list of players. The clients start empty and are set
 * by an administrator, while one test player is there from the start and no route adds more.
 */
export const vantorOf = perWorld(() => ({
  /** By namespace. */
  namespaceClients: new Map<string, NamespaceVantorClient>(),
  /** By game id. */
  gameClients: new Map<string, GameVantorClient>(),
  players: [{ userId: 'tester', displayName: 'Tester', username: 'tester@vantor.example', password: 'test' }],
}))

const NamespaceClientCodec = record({
  base_url: text,
  client_id: text,
  client_secret: text,
  publisher_namespace: text,
})
/**
 * The redirect address may be left out here. The route that stores the client puts an empty text
 * under it as the default.
 */
const GameClientCodec = record({ client_id: text, redirect_url: optional(text), game_namespace: text })

export const vantor = defineService('vantor', {
  [`GET ${client}`]: namespaceClientOf,
  [`POST ${client}`]: onlyFor(['admin'], (call) => {
    const { namespace } = call.path
    // The namespace comes after the body, so the one in the path counts. A second POST replaces
    // the client that was stored.
    const made = { ...bodyOf(call, NamespaceClientCodec), namespace }
    vantorOf(call.world).namespaceClients.set(namespace, made)
    return made
  }),
  [`DELETE ${client}`]: onlyFor(['admin'], (call) => {
    // The lookup runs first, so deleting a client that does not exist gives a 404 and not a silent
    // success.
    vantorOf(call.world).namespaceClients.delete(namespaceClientOf(call).namespace)
  }),

  [`GET ${game}/client`]: gameClientOf,
  [`POST ${game}/client`]: onlyFor(['admin'], (call) => {
    const { id } = gameOf(call)
    // The order of the parts matters. The default for the redirect address comes first so that the
    // body can replace it, and the game id comes last so that the body cannot.
    const made = { redirect_url: '', ...bodyOf(call, GameClientCodec), game_id: id }
    vantorOf(call.world).gameClients.set(id, made)
    return made
  }),
  [`DELETE ${game}/client`]: onlyFor(['admin'], (call) => {
    vantorOf(call.world).gameClients.delete(gameClientOf(call).game_id)
  }),

  // Only the display name leaves the list, because the stored row also holds the login details.
  [`GET ${game}/users/{userId}`]: ({ world, path }) => {
    const player = vantorOf(world).players.find(({ userId }) => userId === path.userId)
    return { displayName: existing(player, 'player').displayName }
  },
  [`POST ${game}/login`]: (call) => {
    // The stored client says redirect_url, but the answer needs redirect_uri, so the field is
    // renamed on the way out.
    const { client_id, redirect_url: redirect_uri } = signedIn(call)
    // The code is a new id without its hyphens. It is only sent and not remembered, so no later
    // request here can look it up.
    return { v1: { client_id, redirect_uri, code: call.world.newId('player code').replaceAll('-', '') } }
  },
  // Makes the same checks as the login but drops the client that comes back. Success is just the
  // status 200, and a failure has already been refused inside signedIn.
  [`POST ${game}/login/validate`]: (call) => {
    signedIn(call)
    return reply(200)
  },
})

function namespaceClientOf({ world, path }: Call<'namespace'>): NamespaceVantorClient {
  const found = vantorOf(world).namespaceClients.get(path.namespace)
  return found ?? refuse(404, codes.namespaceClient, 'the namespace has no client')
}

/**
 * The game is looked up before its client, so an unknown game is refused by gameOf and only a
 * known game without a client gets the platform's own code.
 */
function gameClientOf(call: GameCall): GameVantorClient {
  const found = vantorOf(call.world).gameClients.get(gameOf(call).id)
  return found ?? refuse(404, codes.gameClient, 'the game has no client')
}

/**
 * Checks a login and returns the game's client. The client is looked up before the password is
 * judged, so a game without one answers 404 even when the password is wrong too. The name and the
 * password must belong to the same player.
 */
function signedIn(call: GameCall): GameVantorClient {
  const { username, password } = bodyOf(call, record({ username: text, password: text }))
  const found = gameClientOf(call)
  const isKnown = vantorOf(call.world).players.some(
    (player) => player.username === username && player.password === password,
  )
  return isKnown ? found : refuse(401, codes.credentials, 'the user name or password is wrong')
}
