import { expect, test } from 'vitest'

import { vantorOf } from '../../../studio/services/vantor.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { LoginGameResponseCodec, VantorIntegrationModelHelper, VantorUserCodec } from './records.ts'

checkOperations('vantor', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const gameClient = { client_id: 'c', redirect_url: 'r', game_id: comet.id, game_namespace: 'comet' }
  const settings = { base_url: 'b', client_id: 'c', client_secret: 's', publisher_namespace: 'p' }
  const { gameClients, namespaceClients } = vantorOf(world)
  gameClients.set(comet.id, gameClient)
  namespaceClients.set(namespace, { ...settings, namespace })
  const CLIENT = `/vantor/namespaces/${namespace}/client`
  const GAME = `/vantor/namespaces/${namespace}/games/${comet.id}`
  const of = { namespace, gameId: comet.id }
  const player = { username: 'tester@vantor.example', password: 'test' }
  const readGameClient = { with: of, asks: `GET ${GAME}/client`, reply: { game_namespace: 'comet' } }
  const readNamespaceClient = { with: { namespace }, asks: `GET ${CLIENT}`, reply: { base_url: 'b' } }
  return {
    createGameClient: {
      with: { ...of, body: { ...gameClient, game_id: 'other' } },
      asks: `POST ${GAME}/client`,
      body: gameClient,
      reply: gameClient,
    },
    getGameClient: readGameClient,
    fetchVantorGameClient: readGameClient,
    deleteGameClient: {
      with: of,
      asks: `DELETE ${GAME}/client`,
      after: () => expect(gameClients.size).toBe(0),
    },
    fetchVantorUserInfo: {
      with: { ...of, userId: 'tester' },
      asks: `GET ${GAME}/users/tester`,
      reply: { displayName: 'Tester' },
    },
    createNamespaceClient: {
      with: { namespace, body: { ...settings, namespace: 'other' } },
      asks: `POST ${CLIENT}`,
      body: { ...settings, namespace },
      reply: { namespace },
    },
    getNamespaceClient: readNamespaceClient,
    fetchVantorNamespaceClient: readNamespaceClient,
    deleteNamespaceClient: {
      with: { namespace },
      asks: `DELETE ${CLIENT}`,
      after: () => expect(namespaceClients.size).toBe(0),
    },
    requestLoginToVantor: {
      with: { ...of, ...player },
      asks: `POST ${GAME}/login`,
      body: player,
      reply: { v1: { client_id: 'c', redirect_uri: 'r' } },
    },
    validateLoginToVantor: {
      with: { ...of, ...player },
      asks: `POST ${GAME}/login/validate`,
      body: player,
      reply: { status: 200 },
    },
  }
})

test('errors are recognised by their code', () => {
  const { Errors, matchJSONString } = VantorIntegrationModelHelper
  const body = '{"errorCode":1180202402,"errorMessage":"no client"}'
  expect(matchJSONString(body, Errors.GameClientNotFound)).toBe(true)
  expect(matchJSONString(body, Errors.NamespaceClientNotFound)).toBe(false)
  expect(matchJSONString('Bad gateway', Errors.GameClientNotFound)).toBe(false)
})

test('a player may lack a name, a sign-in reply needs its code', () => {
  expect(VantorUserCodec.is({})).toBe(true)
  expect(LoginGameResponseCodec.is({ v1: { client_id: '', redirect_uri: '' } })).toBe(false)
})
