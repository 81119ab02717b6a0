/** Crash events joined with what the world knows of their build and member. */
import { contains, isInTime, listed } from '../http/filters.ts'
import type { Call, OpenCall } from '../http/service.ts'
import { playSessionsOf } from '../world/play-sessions.ts'
import type { Build, Crash, CrashEvent, Game, Member, Version } from '../world/rows.ts'
import type { World } from '../world/world.ts'
import { gameOf } from './named-rows.ts'

export interface CrashRow {
  crash: Crash
  event: CrashEvent
  game: Game
  /** Builds and versions can be deleted, and members can leave, while their crashes stay. */
  build: Build | undefined
  version: Version | undefined
  member: Member | undefined
}

/** Every event of the namespace, newest first. */
export function crashRowsOf(world: World, namespace: string): CrashRow[] {
  const rows = world.crashes.flatMap((crash) => {
    const game = world.games.find(({ id }) => id === crash.gameId)
    if (game?.organization.namespace !== namespace) return []
    const build = world.builds.find(({ id }) => id === crash.buildId)
    const version = world.versions.find(({ id }) => id === build?.game_version_id)
    return crash.events.map((event) => {
      const member = world.members.find(({ userId }) => userId === event.userId)
      return { crash, event, game, build, version, member }
    })
  })
  return rows.toSorted((a, b) => b.event.time.localeCompare(a.event.time))
}

export function crashRowsOfGame(call: Call<'namespace' | 'gameId'>): CrashRow[] {
  const { id } = gameOf(call)
  return crashRowsOf(call.world, call.path.namespace).filter(({ game }) => game.id === id)
}

/** The filters that all lists of crashes share. */
export function isAskedFor({ crash, event, build }: CrashRow, query: OpenCall['query']): boolean {
  const is = (value: string | undefined, wanted: string | undefined) => !wanted || value === wanted
  const machines = listed(query['machineNames'])
  return (
    is(crash.gameId, query['gameId']) &&
    is(crash.buildId, query['buildId']) &&
    is(build?.game_version_id, query['gameVersionId']) &&
    is(build?.platform_name, query['platform']) &&
    is(crash.type, query['crashType']) &&
    is(crash.playtestId, query['playtestId']) &&
    is(String(crash.isLive ?? false), query['isLive']) &&
    (machines?.includes(event.computerName) ?? true) &&
    contains(crash.message, query['search']) &&
    isInTime(event.time, query)
  )
}

/** What every record of a crash event repeats. */
export const factsOf = ({ crash, event, build, version, member }: CrashRow) => ({
  seen: event.seen,
  comment: event.comment,
  time_occurrence: event.time,
  exception_message: crash.message,
  crash_type: crash.type,
  crash_guid: event.id.replaceAll('-', '').toUpperCase(),
  user_id: event.userId,
  user_name: member?.displayName.toLowerCase().split(' ')[0] ?? '',
  computer_name: event.computerName,
  build_id: crash.buildId,
  build_name: build?.build_name ?? '',
  game_version_id: version?.id ?? '',
  game_version_name: version?.version_string ?? '',
  platform_name: build?.platform_name ?? '',
  platform_architecture: build?.platform_architecture ?? '',
  engine_name: build?.engine_name ?? '',
  engine_version: build?.engine_version ?? '',
})

/** The session in which the game crashed, when it is known. */
export const sessionOf = (world: World, { crash, event }: CrashRow): string =>
  playSessionsOf(world).find(
    ({ build_id, user_id }) => build_id === crash.buildId && user_id === event.userId,
  )?.id ?? ''

export const modulesOf = ({ game }: CrashRow) => [
  {
    address: '0x00007ff6a1c00000',
    memsize: '0x0a4f2000',
    module: `${game.name}.exe`,
    path: `C:\\Games\\${game.name}\\${game.name}.exe`,
    version: '',
  },
]

export const playersOf = (rows: readonly CrashRow[]): number =>
  new Set(rows.map(({ event }) => event.userId)).size
