/** Creates a new world with one studio that has no members yet. */
import { createHash } from 'node:crypto'

import { systemClock } from '../../shared/core/clock.ts'
import type { Clock } from '../../shared/core/clock.ts'
import { makeGameBuilder } from './game.ts'
import { platformRows } from './platforms.ts'
import { roleIds } from './roles.ts'
import type { Role } from './roles.ts'
import type { Group, Member } from './rows.ts'
import type { World } from './world.ts'

/**
 * The number of milliseconds in a day: 24 × 60 × 60 × 1000.
 */
const DAY_MS = 86_400_000

/**
 * The same seed and the same order of calls give the same ids. Times depend on `clock`, so a fixed
 * clock is needed to repeat those as well.
 */
export function makeWorld({
  seed = 'studio',
  clock = systemClock,
}: { seed?: string; clock?: Clock } = {}): World {
  // Counts how often each label was used. It belongs to this one world, so worlds do not affect
  // each other's ids.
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
    platforms: platformRows,
    games: [],
    versions: [],
    builds: [],
    contents: new Map(),
    channels: [],
    subscriptions: [],
    tracks: [],
    crashes: [],

    // With the default seed, the first "event" is hashed from "studio/event/0" and the second from
    // "studio/event/1". A new call with a label therefore shifts the ids of later calls with that
    // label, but not those of others.
    newId(label) {
      const use = uses.get(label) ?? 0
      uses.set(label, use + 1)
      return uuidOf(`${seed}/${label}/${use}`)
    },
    // Fractions and negative numbers work: 0.5 is twelve hours ago, and -1 is tomorrow.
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
      // Membership is stored on both sides, in the group's list and in each member's `userGroups`.
      // The group's list is a copy of the details at this moment.
      for (const member of members) member.userGroups.push(group.id)
      world.groups.push(group)
      return group
    },
    game: (name, options) => makeGameBuilder(world, name, options),
  }
  // Has to follow the object above, since `organization` uses `world` itself. This studio becomes
  // `organizations[0]`, the default owner of games.
  world.organization('Northlight Games', namespace)
  return world
}

function uuidOf(text: string): string {
  const hex = createHash('sha256').update(text).digest('hex')
  // Shapes the hash like a version 4 UUID. The fixed "4" and "a" replace the hex digits at 12 and
  // 16, which is why the slices skip them.
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-4${hex.slice(13, 16)}-a${hex.slice(17, 20)}-${hex.slice(20, 32)}`
}

/**
 * The id is a UUID without its dashes, so 32 hex digits. In the email address, each run of other
 * characters becomes one dot: "Test User" gives "test.user".
 */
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
