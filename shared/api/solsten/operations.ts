/*
 * Describes the requests that connect a studio to Solsten, link a game to a dashboard and genre,
 * and read player profiles. Studio-wide requests use the namespace path and the others add the
 * game to it. Replies that are read come in the envelope from the records, so callers find the
 * content under `data`.
 */
import { operation, rest, unread } from '../operation/operation.ts'
import {
  SolstenCompanyResponseCodec,
  SolstenEmptyResponseCodec,
  SolstenGameResponseCodec,
  SolstenGenresResponseCodec,
  SolstenProfileResponseCodec,
  SolstenRedirectDataResponseCodec,
} from './records.ts'

const SOLSTEN = 'channel/solsten/namespaces/{namespace}'
const GAME = `${SOLSTEN}/games/{gameId}`

export const createSolstenCompany = operation(`POST ${SOLSTEN}`, unread, {
  body: ({ company_id }: { company_id: string }) => ({ company_id }),
})
export const deleteSolstenCompany = operation(`DELETE ${SOLSTEN}`, unread)
/** Succeeds only when the studio's company is connected to Solsten. */
export const fetchSolstenCompany = operation(`GET ${SOLSTEN}`, SolstenCompanyResponseCodec)

/**
 * Arguments that the path doesn't use become the query: `redirect: 'a b'` is sent as
 * `redirect=a+b`.
 */
export const authorizeSolsten = operation(`GET ${SOLSTEN}/oauth`, SolstenRedirectDataResponseCodec, {
  query: rest<Record<string, string | undefined>>(),
})
export const createSolstenConsent = operation(`POST ${SOLSTEN}/consent`, unread)

export const fetchSolstenGenres = operation(`GET ${SOLSTEN}/genres`, SolstenGenresResponseCodec)

/**
 * The reply's `data` must be null; even an empty object is rejected.
 */
export const createSolstenGame = operation(`POST ${GAME}`, SolstenEmptyResponseCodec, {
  body: ({ dashboard_id, genre_id }: { dashboard_id: string; genre_id: string }) => ({
    dashboard_id,
    genre_id,
  }),
})
export const fetchSolstenGame = operation(`GET ${GAME}`, SolstenGameResponseCodec)

export interface Players {
  /** One or more user ids, separated by commas. */
  userId?: string
  /** The survey address is returned only for this user. */
  loggedInUserId?: string
}

/**
 * Both ids are optional and go into the query, where the comma of 'u1,u2' is encoded as `%2C`.
 */
export const fetchSolstenProfile = operation(`GET ${GAME}/profiles`, SolstenProfileResponseCodec, {
  query: rest<Players>(),
})
