/**
 * Connects the studio to outside services: an issue tracker, test accounts on a game platform, and personas of its
 * players.
 */
import { apiKeysOf } from '../services/config.ts'
import { namespaceConfigOf } from '../services/content-delivery.ts'
import { linkSampleAccount } from '../services/linked-accounts.ts'
import { solstenOf } from '../services/solsten.ts'
import { tenantOf } from '../services/tenant-manager.ts'
import { vantorOf } from '../services/vantor.ts'
import type { Game, Member } from '../world/rows.ts'
import type { World } from '../world/world.ts'
import { fillTicketTypes } from './ticket-types.ts'

export function connectOutsideServices(world: World, ada: Member, games: readonly Game[]): void {
  const tenant = tenantOf(world)
  Object.assign(tenant.featureFlags, {
    solsten: true,
    kelvo_connect: true,
    kelvo_login_with_tx_account: true,
    kelvo_play_and_login_with_tx_account: true,
  })
  tenant.defaultUserFlags = { kelvo_ai_assistant: true, kelvo_hitch_reporter: true, kelvo_user_insight: true }
  tenant.config.allowed_symbol_servers = games.map(({ id }) => id)
  Object.assign(namespaceConfigOf(world), { solsten: true, kelvo_connect: true })
  linkSampleAccount(world, ada, 'atlassian')
  fillTicketTypes(world)
  connectTestAccounts(world, games)
  connectPersonas(world, games)
  for (const game of games) addApiKey(world, game)
}

function connectTestAccounts(world: World, games: readonly Game[]): void {
  const vantor = vantorOf(world)
  const { namespace } = world
  vantor.namespaceClients.set(namespace, {
    namespace,
    base_url: 'https://vantor.example',
    client_id: 'northlight',
    client_secret: world.newId('vantor secret'),
    publisher_namespace: 'northlight-games',
  })
  for (const { id, name } of games) {
    const client = { client_id: `northlight-${name.split(' ')[0]!.toLowerCase()}`, redirect_url: '' }
    vantor.gameClients.set(id, { ...client, game_id: id, game_namespace: client.client_id })
  }
  for (const number of [1, 2, 3]) {
    const username = `tester${number}@vantor.example`
    vantor.players.push({
      userId: `tester-${number}`,
      displayName: `Tester ${number}`,
      username,
      password: 'test',
    })
  }
}

/** Two of three members have answered the survey. */
function connectPersonas(world: World, games: readonly Game[]): void {
  const solsten = solstenOf(world)
  solsten.companyId = world.namespace
  for (const { id } of games) {
    solsten.games.set(id, {
      partner: 'kelvo',
      external_company_id: world.namespace,
      external_game_id: id,
      dashboard_id: 'dashboard-1',
      genre_id: 'genre-1',
    })
  }
  for (const [at, { userId }] of world.members.entries()) if (at % 3 > 0) solsten.answered.add(userId)
}

function addApiKey(world: World, { id: gameId, name }: Game): void {
  apiKeysOf(world).push({
    id: world.newId(`api key ${name}`),
    key: world.newId(`secret of api key ${name}`).replaceAll('-', ''),
    gameId,
    name: `${name} build machines`,
    permissions: [],
    namespace: world.namespace,
    created_at: world.time(120),
    updated_at: world.time(120),
    deleted_at: null,
  })
}
