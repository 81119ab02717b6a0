/**
 * A game studio as its backend sees it. The tables hold the backend's own records; the builder functions fill
 * them in lines that read like the studio's plan:
 *
 *   const ada = world.member('Ada Brandt', 'admin')
 *   const comet = world.game('Comet')
 *   const build = comet.version('1.0').build({ platform: 'windows', files: 3 })
 *   comet.channel('Nightly').track('Windows', build)
 */
import { createHash } from 'node:crypto'

import { systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { makeGameBuilder } from './game.ts'
import type { GameBuilder } from './game.ts'
import { platforms } from './platforms.ts'
import { roleIds } from './roles.ts'
import type { Role } from './roles.ts'
import type {
  Build,
  BuildContent,
  Channel,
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
  /** Members of other studios who may work in a namespace besides their own. */
  guests: { namespace: string; userId: string }[]
  platforms: Platform[]
  games: Game[]
  versions: Version[]
  builds: Build[]
  /** By build id. */
  contents: Map<string, BuildContent>
  channels: Channel[]
  subscriptions: { channel_id: string; user_id: string }[]
  tracks: Track[]
  crashes: Crash[]

  /** A UUID that is the same in every world of this seed which makes its things in the same order. */
  newId(label: string): string
  /** Now, or some days before, as the backend writes times. */
  time(daysAgo?: number): string
  organization(name: string, namespace: string): Organization
  member(name: string, role?: Role, options?: Partial<Member>): Member
  group(name: string, members: readonly Member[]): Group
  /** The game of that name, made when the studio has none yet. */
  game(name: string, options?: { organization?: Organization; id?: string; isDefault?: boolean }): GameBuilder
}

const DAY_MS = 86_400_000

export function makeWorld({
  seed = 'studio',
  clock = systemClock,
}: { seed?: string; clock?: Clock } = {}): World {
  const uses = new Map<string, number>()
  const namespace = 'northlight'
  const world: World = {
    seed,
    clock,
    namespace,
    organizations: [],
    members: [],
    groups: [],
    guests: [],
    platforms,
    games: [],
    versions: [],
    builds: [],
    contents: new Map(),
    channels: [],
    subscriptions: [],
    tracks: [],
    crashes: [],

    newId(label) {
      const use = uses.get(label) ?? 0
      uses.set(label, use + 1)
      return uuidOf(`${seed}/${label}/${use}`)
    },
    time: (daysAgo = 0) => new Date(clock.now() - daysAgo * DAY_MS).toISOString(),
    organization(name, itsNamespace) {
      const time = world.time(400)
      const id = world.newId(`organization ${itsNamespace}`)
      const organization = {
        id,
        name,
        namespace: itsNamespace,
        created_at: time,
        updated_at: time,
        deleted_at: null,
      }
      world.organizations.push(organization)
      return organization
    },
    member(name, role = 'user', options = {}) {
      const member = { ...newMember(world, name, role), ...options }
      world.members.push(member)
      return member
    },
    group(name, members) {
      const group: Group = {
        id: world.newId(`group ${name}`),
        namespace: members[0]?.namespace ?? namespace,
        name,
        description: '',
        created_at: world.time(90),
        member_count: members.length,
        members: members.map(({ userId, displayName, emailAddress }) => ({
          user_id: userId,
          display_name: displayName,
          email_address: emailAddress,
        })),
      }
      for (const member of members) member.userGroups.push(group.id)
      world.groups.push(group)
      return group
    },
    game: (name, options) => makeGameBuilder(world, name, options),
  }
  world.organization('Northlight Games', namespace)
  return world
}

function uuidOf(text: string): string {
  const hex = createHash('sha256').update(text).digest('hex')
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-4${hex.slice(13, 16)}-a${hex.slice(17, 20)}-${hex.slice(20, 32)}`
}

function newMember(world: World, name: string, role: Role): Member {
  const joined = world.time(200)
  return {
    userId: world.newId(`member ${name}`).replaceAll('-', ''),
    displayName: name,
    emailAddress: `${name.toLowerCase().replaceAll(/[^a-z0-9]+/g, '.')}@${world.namespace}.example`,
    namespace: world.namespace,
    roles: [roleIds[role]],
    userGroups: [],
    authType: 'EMAILPASSWD',
    bans: [],
    country: 'DE',
    createdAt: joined,
    dateOfBirth: '1990-01-01',
    defaultPassword: false,
    deletionStatus: false,
    emailVerified: true,
    enabled: true,
    lastDateOfBirthChangedTime: joined,
    lastEnabledChangedTime: joined,
    newEmailAddress: '',
    oldEmailAddress: '',
    permissions: [],
    phoneVerified: false,
  }
}

/** The role ids that a member holds in a namespace: guests of another studio are plain users there. */
export function rolesIn(world: World, member: Member, namespace: string): string[] {
  if (member.namespace === namespace) return member.roles
  const isGuest = world.guests.some(
    (guest) => guest.namespace === namespace && guest.userId === member.userId,
  )
  return isGuest ? [roleIds.user] : []
}

/** Gives a service a memory of its own in every world: `const notes = perWorld(() => new Map<string, Note>())`. */
export function perWorld<T>(make: (world: World) => T): (world: World) => T {
  const made = new WeakMap<World, { value: T }>()
  return (world) => {
    const known = made.get(world) ?? { value: make(world) }
    made.set(world, known)
    return known.value
  }
}
