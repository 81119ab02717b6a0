/** Lists and filters the personas of a playtest's players. */
import type { SolstenProfile } from '../../../shared/api/solsten/records.ts'
import { Enum } from '../../../shared/core/enum.ts'

/** Query parameters of the address. The lists of players and of feedback share them. */
export const PlaytestQueryParams = Enum('persona', 'search')

/** The filter value for players without a persona. */
export const PlaytestDefaultResult = Enum('undefined')

type Profile = Pick<SolstenProfile, 'persona'>

const contains = (text: string, part: string): boolean => text.toLowerCase().includes(part.toLowerCase())

/** Lists each persona once, in the order of the profiles. */
export function listPersonas(profiles: readonly Profile[]): string[] {
  const names = profiles.map(({ persona }) => persona?.name ?? PlaytestDefaultResult.undefined)
  return names.length > 0 ? [...new Set(names)] : [PlaytestDefaultResult.undefined]
}

/** An empty `persona` matches everybody. */
export function hasPersona(profile: Profile | null, persona: string): boolean {
  if (persona === '') return true
  const name = profile?.persona?.name
  if (persona.toLowerCase() === PlaytestDefaultResult.undefined) return name === undefined
  return name !== undefined && contains(name, persona)
}

export const isFound = (texts: readonly string[], search: string): boolean =>
  texts.some((text) => contains(text, search))
