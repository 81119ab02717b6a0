import { expect, test } from 'vitest'

import { solstenOf } from '../../../studio/services/solsten.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { SolstenEmptyResponseCodec, SolstenProfileCodec } from './records.ts'

checkOperations('solsten', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  // The service's own state for this world. Changes made here decide the replies below, and the
  // `after` checks read it back.
  const known = solstenOf(world)
  known.companyId = 'northlight'
  // Only `u1` has answered. The profile case asks for `u1` and `u2` to get both outcomes: a
  // persona without a survey address, and a survey address without a persona.
  known.answered.add('u1')
  const link = { partner: 'kelvo', external_company_id: 'northlight', external_game_id: comet.id }
  // Kept apart from `link` because it is also the body of `createSolstenGame` and the part of the
  // stored game that `fetchSolstenGame` must return.
  const choice = { dashboard_id: 'dashboard-1', genre_id: 'genre-1' }
  known.games.set(comet.id, { ...link, ...choice })
  const SOLSTEN = `/channel/solsten/namespaces/${namespace}`
  const GAME = `${SOLSTEN}/games/${comet.id}`
  const game = { namespace, gameId: comet.id }
  return {
    createSolstenCompany: {
      with: { namespace, company_id: 'other' },
      asks: `POST ${SOLSTEN}`,
      body: { company_id: 'other' },
      reply: { status: 201 },
      // The company was 'northlight' before, so 'other' can only come from this request.
      after: () => expect(known.companyId).toBe('other'),
    },
    deleteSolstenCompany: {
      with: { namespace },
      asks: `DELETE ${SOLSTEN}`,
      // Disconnecting must leave null, not an empty id.
      after: () => expect(known.companyId).toBeNull(),
    },
    fetchSolstenCompany: {
      with: { namespace },
      asks: `GET ${SOLSTEN}`,
      reply: { data: { company: { id: 'northlight' }, dashboards: [{ id: 'dashboard-1' }] } },
    },
    authorizeSolsten: {
      with: { namespace, redirect: 'a b' },
      asks: `GET ${SOLSTEN}/oauth?redirect=a+b`,
      reply: { data: { url: 'https://personas.example/authorize' } },
    },
    createSolstenConsent: { with: { namespace }, asks: `POST ${SOLSTEN}/consent`, reply: { status: 200 } },
    fetchSolstenGenres: {
      with: { namespace },
      asks: `GET ${SOLSTEN}/genres`,
      reply: { data: { genres: [{ uid: 'genre-1' }] } },
    },
    createSolstenGame: {
      with: { ...game, ...choice },
      asks: `POST ${GAME}`,
      body: choice,
      reply: { data: null },
    },
    fetchSolstenGame: { with: game, asks: `GET ${GAME}`, reply: { data: { game: choice } } },
    fetchSolstenProfile: {
      with: { ...game, userId: 'u1,u2', loggedInUserId: 'u2' },
      asks: `GET ${GAME}/profiles?userId=u1%2Cu2&loggedInUserId=u2`,
      reply: {
        data: {
          profiles: [
            { external_id: 'u1', persona: { name: 'Explorer' }, survey_url: null },
            { external_id: 'u2', persona: null, survey_url: 'https://personas.example/survey' },
          ],
        },
      },
    },
  }
})

test('a profile needs `survey_url`, which may be null', () => {
  // `persona` is null in both checks, so only the presence of `survey_url` makes the difference.
  const profile = { profile_id: '', external_id: '', status: '', persona: null }
  expect(SolstenProfileCodec.is({ ...profile, survey_url: null })).toBe(true)
  expect(SolstenProfileCodec.is(profile)).toBe(false)
})

// The second row fails because `{}` is not null, the third because `message` is absent.
test.each([
  [{ code: 200, message: 'ok', data: null }, true],
  [{ code: 200, message: 'ok', data: {} }, false],
  [{ code: 200, data: null }, false],
])('an empty Solsten reply: %j', (reply, passes) => {
  expect(SolstenEmptyResponseCodec.is(reply)).toBe(passes)
})
