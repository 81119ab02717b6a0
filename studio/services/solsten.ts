/** An outside service that provides the personas of a playtest's players, if the studio has connected its company. */
import type { SolstenGame } from '../../shared/api/solsten/records.ts'
import { record, text } from '../../shared/core/codec.ts'
import { listed } from '../http/filters.ts'
import { reply } from '../http/reply.ts'
import { bodyOf, errorCodes, existing, onlyFor, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { perWorld } from '../world/world.ts'
import { gameOf } from './named-rows.ts'

const root = '/channel/solsten/namespaces/{namespace}'
const game = `${root}/games/{gameId}`

export const solstenOf = perWorld(() => ({
  companyId: null as string | null,
  /** By game id. */
  games: new Map<string, SolstenGame>(),
  /** The ids of the members who have answered the survey. */
  answered: new Set<string>(),
}))

const dashboards = [{ id: 'dashboard-1', name: 'Cosy adventurers', type: 'game' }]
const genres = [
  { uid: 'genre-1', name: 'Cosy exploration', description: 'Nobody is in a hurry.', is_purchased: true },
]

const personas = [
  ['Explorer', '25-34', 'Europe', '2.4 - 3.1 million', '10 - 20 a month'],
  ['Storm Chaser', '31', 'Northern Europe', '1.2 - 1.8 million', '20 - 45 a month'],
  ['Quiet Builder', '38', 'North America', '0.8 - 1.1 million', '15 - 30 a month'],
].map(([name = '', age = '', location = '', size = '', spend = ''], at) => ({
  index: at + 1,
  name,
  dashboard_url: 'https://personas.example/dashboard-1',
  dashboard_name: dashboards[0]!.name,
  demographics: { age, location },
  market_potential: { size, spend },
}))

const envelope = (data: unknown) => ({ code: 200, message: 'ok', data })

export const solsten = defineService('solsten', {
  [`GET ${root}`]: (call) =>
    envelope({ company: { id: companyOf(call), name: 'Northlight Games' }, dashboards }),
  [`POST ${root}`]: onlyFor(['admin'], (call) => {
    solstenOf(call.world).companyId = bodyOf(call, record({ company_id: text })).company_id
    return reply(201)
  }),
  [`DELETE ${root}`]: onlyFor(['admin'], (call) => {
    companyOf(call)
    Object.assign(solstenOf(call.world), { companyId: null, games: new Map() })
  }),
  [`GET ${root}/oauth`]: () => envelope({ url: 'https://personas.example/authorize' }),
  [`POST ${root}/consent`]: onlyFor(['admin'], () => reply(200)),
  [`GET ${root}/genres`]: (call) => {
    companyOf(call)
    return envelope({ genres })
  },

  [`GET ${game}`]: (call) =>
    envelope({ game: existing(solstenOf(call.world).games.get(gameOf(call).id), 'link to a dashboard') }),
  [`POST ${game}`]: onlyFor(['admin'], (call) => {
    const body = bodyOf(call, record({ dashboard_id: text, genre_id: text }))
    const { id } = gameOf(call)
    const link = { ...body, partner: 'kelvo', external_company_id: companyOf(call), external_game_id: id }
    solstenOf(call.world).games.set(id, link)
    return envelope(null)
  }),
  [`GET ${game}/profiles`]: (call) => {
    companyOf(call)
    const { userId, loggedInUserId } = call.query
    const answered = [...solstenOf(call.world).answered]
    const profiles = (listed(userId) ?? []).map((id) => {
      const hasAnswered = answered.includes(id)
      return {
        profile_id: `profile-${id}`,
        external_id: id,
        status: hasAnswered ? 'completed' : 'pending',
        persona: hasAnswered ? personas[answered.indexOf(id) % personas.length] : null,
        survey_url: id === loggedInUserId ? 'https://personas.example/survey' : null,
      }
    })
    return envelope({ profiles })
  },
})

const companyOf = ({ world }: Call): string =>
  solstenOf(world).companyId ?? refuse(404, errorCodes.notFound, 'no company is connected')
