/** What kind of players take part, as far as their profiles tell. */
import type { SolstenProfile } from '../../../shared/api/solsten/records.ts'
import { Enum } from '../../../shared/core/enum.ts'

/** What the address keeps of a list of players: both of them have it in common. */
export const PlaytestQueryParams = Enum('persona', 'search')

/** Stands for players without a persona. */
export const PlaytestDefaultResult = Enum('undefined')

type Profile = Pick<SolstenProfile, 'persona'>

const contains = (text: string, part: string): boolean => text.toLowerCase().includes(part.toLowerCase())

/** Each persona once, in the order of the profiles. */
export function listPersonas(profiles: readonly Profile[]): string[] {
  const names = profiles.map(({ persona }) => persona?.name ?? PlaytestDefaultResult.undefined)
  return names.length > 0 ? [...new Set(names)] : [PlaytestDefaultResult.undefined]
}

/** An empty persona is everybody's. */
export function hasPersona(profile: Profile | null, persona: string): boolean {
  if (persona === '') return true
  const name = profile?.persona?.name
  if (persona.toLowerCase() === PlaytestDefaultResult.undefined) return name === undefined
  return name !== undefined && contains(name, persona)
}

export const isFound = (texts: readonly string[], search: string): boolean =>
  texts.some((text) => contains(text, search))
