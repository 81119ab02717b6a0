/**
 * The data of a game studio. The tables contain the backend's own records, and the builder functions fill them:
 *
 *   const ada = world.member('Ada Brandt', 'admin')
 *   const comet = world.game('Comet')
 *   const build = comet.version('1.0').build({ platform: 'windows', files: 3 })
 *   comet.channel('Nightly').track('Windows', build)
 */
import type { Clock } from '../../shared/core/clock.ts'
import type { GameBuilder } from './builders.ts'
import { roleIds } from './roles.ts'
import type { Role } from './roles.ts'
import type {
  BuildRow,
  BuildContent,
  ChannelRow,
  Crash,
  Game,
  Group,
  Member,
  Organization,
  Platform,
  Track,
  Version,
} from './rows.ts'

export interface World {
  readonly seed: string
  readonly clock: Clock
  /** The studio's own namespace. */
  readonly namespace: string
  organizations: Organization[]
  members: Member[]
  groups: Group[]
  /** Members who may also work in the namespace of another studio. */
  guests: { namespace: string; userId: string }[]
  platforms: Platform[]
  games: Game[]
  versions: Version[]
  builds: BuildRow[]
  /** By build id. */
  contents: Map<string, BuildContent>
  channels: ChannelRow[]
  subscriptions: { channel_id: string; user_id: string }[]
  tracks: Track[]
  crashes: Crash[]

  /** A UUID. It is the same in every world with the same seed that is filled in the same order. */
  newId(label: string): string
  /** The current time, or that of some days ago, in the backend's format. */
  time(daysAgo?: number): string
  organization(name: string, namespace: string): Organization
  member(name: string, role?: Role, options?: Partial<Member>): Member
  group(name: string, members: readonly Member[]): Group
  /** Returns the game with this name. Creates it if the studio does not have it yet. */
  game(name: string, options?: { organization?: Organization; id?: string; isDefault?: boolean }): GameBuilder
}

export function memberNamed({ members }: World, name: string): Member {
  const member = members.find(({ displayName }) => displayName === name)
  if (!member) throw new Error(`Nobody in the studio is called ${name}`)
  return member
}

/** The member's role ids in a namespace. Guests from another studio have the role of an ordinary user. */
export function rolesIn(world: World, member: Member, namespace: string): string[] {
  if (member.namespace === namespace) return member.roles
  const isGuest = world.guests.some(
    (guest) => guest.namespace === namespace && guest.userId === member.userId,
  )
  return isGuest ? [roleIds.user] : []
}

/** Gives a service its own data in every world: `const notes = perWorld(() => new Map<string, Note>())`. */
export function perWorld<T>(make: (world: World) => T): (world: World) => T {
  const made = new WeakMap<World, { value: T }>()
  return (world) => {
    const known = made.get(world) ?? { value: make(world) }
    made.set(world, known)
    return known.value
  }
}
