/** Crash events, joined with their game, build, version and member. */
import { contains, isInTime, listed } from '../http/filters.ts'
import type { Call, OpenCall } from '../http/service.ts'
import { playSessionsOf } from '../world/play-sessions.ts'
import type { BuildRow, Crash, CrashEventRow, Game, Member, Version } from '../world/rows.ts'
import type { World } from '../world/world.ts'
import { gameOf } from './named-rows.ts'

export interface CrashRow {
  crash: Crash
  event: CrashEventRow
  game: Game
  /** These may be missing, because crashes stay when a build, version or member is deleted. */
  build: BuildRow | undefined
  version: Version | undefined
  member: Member | undefined
}

const byId = <T extends { id: string }>(rows: readonly T[]) => new Map(rows.map((row) => [row.id, row]))

/** All crash events of the namespace, newest first. */
export function crashRowsOf(world: World, namespace: string): CrashRow[] {
  const games = byId(world.games)
  const builds = byId(world.builds)
  const versions = byId(world.versions)
  const members = new Map(world.members.map((member) => [member.userId, member]))
  const rows = world.crashes.flatMap((crash) => {
    const game = games.get(crash.gameId)
    if (game?.organization.namespace !== namespace) return []
    return crash.events.map((event) => {
      const build = builds.get(event.buildId)
      const version = build && versions.get(build.game_version_id)
      return { crash, event, game, build, version, member: members.get(event.userId) }
    })
  })
  return rows.toSorted((a, b) => Date.parse(b.event.time) - Date.parse(a.event.time))
}

export function crashRowsOfGame(call: Call<'namespace' | 'gameId'>): CrashRow[] {
  const { id } = gameOf(call)
  return crashRowsOf(call.world, call.path.namespace).filter(({ game }) => game.id === id)
}

/** The filters that all lists of crashes share. Several platforms, types or machines are separated by commas. */
export function isAskedFor({ crash, event, build, version }: CrashRow, query: OpenCall['query']): boolean {
  const is = (value: string | undefined, wanted: string | undefined) => !wanted || value === wanted
  const isIn = (value: string | undefined, wanted: string | undefined) =>
    listed(wanted)?.some((one) => one === value) ?? true
  return (
    is(crash.gameId, query['gameId']) &&
    is(event.buildId, query['buildId']) &&
    is(build?.game_version_id, query['gameVersionId']) &&
    isIn(crash.isEditor ? 'editor' : build?.platform_name, query['platform']) &&
    isIn(crash.type, query['crashType']) &&
    isIn(event.computerName, query['machineNames']) &&
    is(event.playtestId, query['playtestId']) &&
    is(String(crash.isLive ?? false), query['isLive']) &&
    [crash.message, version?.version_string ?? ''].some((text) => contains(text, query['search'])) &&
    isInTime(event.time, query)
  )
}

/** The fields that all replies about a crash event have in common. */
export const factsOf = ({ crash, event, build, version, member }: CrashRow) => ({
  seen: event.seen,
  comment: event.comment,
  time_occurrence: event.time,
  exception_message: crash.message,
  crash_type: crash.type,
  crash_guid: event.id.replaceAll('-', '').toUpperCase(),
  editor_build: crash.isEditor ?? false,
  user_id: event.userId,
  user_name: member?.displayName.toLowerCase().split(' ')[0] ?? '',
  computer_name: event.computerName,
  build_id: event.buildId,
  build_name: build?.build_name ?? '',
  game_version_id: version?.id ?? '',
  game_version_name: version?.version_string ?? '',
  platform_name: build?.platform_name ?? '',
  platform_architecture: build?.platform_architecture ?? '',
  engine_name: build?.engine_name ?? '',
  engine_version: build?.engine_version ?? '',
})

/** The id of the session in which the game crashed. Empty if unknown. */
export const sessionOf = (world: World, { event }: Pick<CrashRow, 'event'>): string =>
  event.sessionId ??
  playSessionsOf(world).find(
    ({ build_id, user_id }) => build_id === event.buildId && user_id === event.userId,
  )?.id ??
  ''

/** The modules that were loaded: the game's program and everything that occurs in the stack. */
export function modulesOf({ game, crash }: CrashRow) {
  const program = `${game.name}.exe`
  const names = new Set([program, ...crash.callstack.map((frame) => frame.module)])
  return [...names].map((name, at) => ({
    address: `0x00007ff6${(0xa1c0_0000 + at * 0x0c00_0000).toString(16)}`,
    memsize: `0x${(0x0a4f_2000 >> at).toString(16).padStart(8, '0')}`,
    module: name,
    path: name === program ? `C:\\Games\\${game.name}\\${name}` : `C:\\Windows\\System32\\${name}`,
    version: name === program ? '' : '10.0.26100.2161',
  }))
}

export const playersOf = (rows: readonly CrashRow[]): number =>
  new Set(rows.map(({ event }) => event.userId)).size
