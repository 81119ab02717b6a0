/** Solsten analyses a game's audience. Playtesters answer its survey and get a persona. */
import { boolean, list, nothing, nullable, number, record, text } from '../../core/codec.ts'
import type { Codec, TypeOf } from '../../core/codec.ts'

/**
 * `uid` is the value to match with the `genre_id` of a game; `name` and `description` are separate
 * texts.
 */
export const SolstenGenreCodec = record(
  { description: text, is_purchased: boolean, name: text, uid: text },
  'SolstenGenre',
)

/**
 * Both values are texts, so they can't be compared or added as numbers without parsing.
 */
export const SolstenMarketPotentialCodec = record({ size: text, spend: text }, 'SolstenMarketPotential')
export const SolstenDemographicsCodec = record({ age: text, location: text }, 'SolstenDemographics')

/**
 * All fields are required, including both nested records. A player without a persona has null in
 * the profile instead of a partly filled persona.
 */
export const SolstenPersonaCodec = record(
  {
    index: number,
    name: text,
    dashboard_url: text,
    dashboard_name: text,
    demographics: SolstenDemographicsCodec,
    market_potential: SolstenMarketPotentialCodec,
  },
  'SolstenPersona',
)
export type SolstenPersona = TypeOf<typeof SolstenPersonaCodec>

/**
 * `persona` and `survey_url` may be null, but their keys must be present. A profile without
 * `survey_url` is rejected, and so is the whole reply that contains it.
 */
export const SolstenProfileCodec = record(
  {
    profile_id: text,
    /** The user id of the playtester. */
    external_id: text,
    status: text,
    /** Null until the player has answered the survey. */
    persona: nullable(SolstenPersonaCodec),
    survey_url: nullable(text),
  },
  'SolstenProfile',
)
export type SolstenProfile = TypeOf<typeof SolstenProfileCodec>

/**
 * The list sits in an object of its own, so with the envelope around it the profiles are at
 * `data.profiles` of the reply.
 */
export const SolstenProfileDataCodec = record({ profiles: list(SolstenProfileCodec) }, 'SolstenProfileData')
export const SolstenGenresDataCodec = record({ genres: list(SolstenGenreCodec) }, 'SolstenGenresData')

/** The Solsten dashboard and the genre of a game. */
export const SolstenGameCodec = record(
  { partner: text, external_company_id: text, external_game_id: text, dashboard_id: text, genre_id: text },
  'SolstenGame',
)
export type SolstenGame = TypeOf<typeof SolstenGameCodec>
export const SolstenGameDataCodec = record({ game: SolstenGameCodec }, 'SolstenGameData')

export const SolstenCompanyCodec = record({ id: text, name: text }, 'SolstenCompany')
export const SolstenDashboardCodec = record({ id: text, name: text, type: text }, 'SolstenDashboard')
/**
 * A game's `dashboard_id` refers to the `id` of an entry in `dashboards`.
 */
export const SolstenCompanyDataCodec = record(
  { company: SolstenCompanyCodec, dashboards: list(SolstenDashboardCodec) },
  'SolstenCompanyData',
)

/** The page on which the member authorises the hub. */
export const SolstenRedirectDataCodec = record({ url: text }, 'SolstenRedirectData')

/**
 * Builds the outer record that the Solsten replies share, so each reply codec only supplies its
 * `data`. All three keys are required: `{ code: 200, data: null }` fails because `message` is
 * absent. The codec checks that `code` is a number but not which one, so a reply with an error
 * code passes if its `data` fits.
 */
const envelope = <T>(data: Codec<T>, name: string) => record({ code: number, message: text, data }, name)

export const SolstenProfileResponseCodec = envelope(SolstenProfileDataCodec, 'SolstenProfileResponse')
export const SolstenGenresResponseCodec = envelope(SolstenGenresDataCodec, 'SolstenGenresResponse')
export const SolstenGameResponseCodec = envelope(SolstenGameDataCodec, 'SolstenGameResponse')
export const SolstenCompanyResponseCodec = envelope(SolstenCompanyDataCodec, 'SolstenCompanyResponse')
export const SolstenRedirectDataResponseCodec = envelope(
  SolstenRedirectDataCodec,
  'SolstenRedirectDataResponse',
)
/**
 * `nothing` accepts null but not `{}`, so `data` has to be sent as null.
 */
export const SolstenEmptyResponseCodec = envelope(nothing, 'SolstenEmptyResponse')
