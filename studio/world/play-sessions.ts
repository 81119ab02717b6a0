/** Play sessions: who played which build on which machine. */
import type { PlaySession } from '../../shared/api/play-sessions/records.ts'
import type { BuildRow, Member } from './rows.ts'
import { perWorld } from './world.ts'
import type { World } from './world.ts'

/**
 * Adds the player and, for a session in a playtest, the playtest's id.
 */
export interface PlaySessionRow extends PlaySession {
  user_id: string
  playtest_id?: string
}

/** All sessions use the same kind of machine unless they say otherwise. */
export const machine = {
  country: 'DE',
  cpu: '16-core desktop processor',
  gpu: 'Desktop graphics with 16 GB',
  ip_address: '192.0.2.17',
  locale: 'de-DE',
  operating_system: 'Windows',
  operating_version: '11',
  system_architecture: 'x64',
}

/**
 * A separate list for each world, in the order in which sessions were added.
 */
export const playSessionsOf = perWorld((): PlaySessionRow[] => [])

/**
 * Stores a session that began twelve hours ago. The build supplies the version, so the two agree
 * unless `options` replace one of them.
 */
export function addPlaySession(
  world: World,
  build: BuildRow,
  member: Member,
  options: Partial<PlaySessionRow> = {},
): PlaySessionRow {
  // Only the first word of the name is used: "Test User" plays as "test" on "TEST-PC".
  const [firstName = ''] = member.displayName.toLowerCase().split(' ')
  // The shared machine comes first and `options` last, so a caller can change single details, such
  // as the locale. The label contains the build's id, so sessions are counted for each build
  // separately.
  const session: PlaySessionRow = {
    ...machine,
    id: world.newId(`play session ${build.id}`),
    build_id: build.id,
    game_version_id: build.game_version_id,
    user_id: member.userId,
    gpu_driver: '560.94',
    memory: 32_768,
    metadata_id: world.newId('session metadata'),
    renderer: 'D3D12',
    session_started_at: world.time(0.5),
    device_name: 'Desktop',
    computer_name: `${firstName.toUpperCase()}-PC`,
    user_name: firstName,
    configurations: {
      enable_cpu_profiling: true,
      enable_crashreporter: true,
      enable_gpu_profiling: false,
      enable_memory_profiling: false,
      enable_microprofile: false,
      fps: 60,
      kps: 10,
      store_crash_video: false,
      store_dxdiag: true,
      subtitle: '',
      total_seconds: 1800,
    },
    last_profiler_time: '0001-01-01T00:00:00Z',
    ...options,
  }
  playSessionsOf(world).push(session)
  return session
}
