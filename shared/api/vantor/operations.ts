import { anything } from '../../core/codec.ts'
import { operation, unread } from '../operation/operation.ts'
import {
  GameVantorClientCodec,
  LoginGameResponseCodec,
  NamespaceVantorClientCodec,
  VantorUserCodec,
} from './records.ts'
import type { GameVantorClient, NamespaceVantorClient } from './records.ts'

const NAMESPACE = 'vantor/namespaces/{namespace}'
const GAME = `${NAMESPACE}/games/{gameId}`

/** Links a game to the Vantor platform. */
export const createGameClient = operation(`POST ${GAME}/client`, GameVantorClientCodec, {
  body: ({ body }: { body: Partial<GameVantorClient> }, { gameId }) => ({ ...body, game_id: gameId }),
})
export const getGameClient = operation(`GET ${GAME}/client`, GameVantorClientCodec)
export const fetchVantorGameClient = getGameClient
export const deleteGameClient = operation(`DELETE ${GAME}/client`, anything)

export const fetchVantorUserInfo = operation(`GET ${GAME}/users/{userId}`, VantorUserCodec)

/** Links the namespace to the Vantor platform. */
export const createNamespaceClient = operation(`POST ${NAMESPACE}/client`, NamespaceVantorClientCodec, {
  body: ({ body }: { body: Partial<NamespaceVantorClient> }, { namespace }) => ({ ...body, namespace }),
})
export const getNamespaceClient = operation(`GET ${NAMESPACE}/client`, NamespaceVantorClientCodec)
export const fetchVantorNamespaceClient = getNamespaceClient
export const deleteNamespaceClient = operation(`DELETE ${NAMESPACE}/client`, anything)

export interface Credentials {
  username: string
  password: string
}
const credentials = ({ username, password }: Credentials) => ({ username, password })

/** Signs a test account in to the game. */
export const requestLoginToVantor = operation(`POST ${GAME}/login`, LoginGameResponseCodec, {
  body: credentials,
})
export const validateLoginToVantor = operation(`POST ${GAME}/login/validate`, unread, { body: credentials })
