/** Games that are also on the Vantor platform, and their players there. */
import { literal, optional, record, text } from '../../core/codec.ts'
import type { Codec, TypeOf } from '../../core/codec.ts'
import { confidential } from '../../request/confidential.ts'

export const GameVantorClientCodec = record(
  {
    client_id: text,
    redirect_url: text,
    game_id: text,
    /** The namespace of the game on the Vantor platform. */
    game_namespace: text,
  },
  'GameVantorClient',
)
export type GameVantorClient = TypeOf<typeof GameVantorClientCodec>

export const NamespaceVantorClientCodec = confidential(
  record(
    { base_url: text, client_id: text, client_secret: text, namespace: text, publisher_namespace: text },
    'NamespaceVantorClient',
  ),
)
export type NamespaceVantorClient = TypeOf<typeof NamespaceVantorClientCodec>

export const VantorUserCodec = record({ displayName: optional(text) }, 'VantorUser')

/** The game exchanges the code to sign the player in. */
export const LoginGameResponseCodec = confidential(
  record({ v1: record({ client_id: text, code: text, redirect_uri: text }) }, 'LoginGameResponse'),
)
export type LoginGameResponse = TypeOf<typeof LoginGameResponseCodec>

const refusal = <const Code extends number>(errorCode: Code) => record({ errorCode: literal(errorCode) })

export const VantorIntegrationModelHelper = {
  /** Response bodies of refused requests. Compare them with `matchJSONString`. */
  Errors: {
    ClientErrorCannotAuthorize: refusal(1180205407),
    ClientErrorInvalidUsernameOrPassword: refusal(1180205406),
    ClientErrorInvalidClientCreds: refusal(1180205403),
    GameClientNotFound: refusal(1180202402),
    NamespaceClientNotFound: refusal(1180102402),
  },
  matchJSONString(body: string, codec: Codec<unknown>): boolean {
    try {
      return codec.is(JSON.parse(body))
    } catch {
      return false
    }
  },
}
