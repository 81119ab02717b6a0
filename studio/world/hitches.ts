/** Drops of the frame rate on players' machines. */
import type { Hitch } from '../../shared/api/hitches/records.ts'
import { addPlaySession } from './play-sessions.ts'
import type { BuildRow } from './rows.ts'
import { perWorld } from './world.ts'
import type { World } from './world.ts'

/**
 * A separate list for each world, oldest first.
 */
export const hitchesOf = perWorld(() => [] as Hitch[])

/** `addHitch(world, comet.id, build.row, { level_name: 'Asteroid belt' })` also creates a play session for it. */
export function addHitch(world: World, gameId: string, build: BuildRow, fields: Partial<Hitch> = {}): Hitch {
  // A play session is created only if `fields` names none. It belongs to the world's first member,
  // so the world needs a member by then. The other fields can replace any default, because they
  // are spread last.
  const hitch: Hitch = {
    id: world.newId('hitch'),
    session_id: fields.session_id ?? addPlaySession(world, build, world.members[0]!).id,
    game_id: gameId,
    version_id: build.game_version_id,
    build_id: build.id,
    level_name: 'Main menu',
    player_x: 120,
    player_y: -40,
    player_z: 8,
    duration_ms: 800,
    avg_fps: 24,
    min_fps: 11,
    game_thread_ms: 18,
    render_thread_ms: 31,
    gpu_ms: 62,
    bottleneck: 'GPU',
    video_key: '',
    video_download_url: '',
    video_upload_url: '',
    occurred_at: world.time(),
    created_at: world.time(),
    updated_at: world.time(),
    deleted_at: null,
    ...fields,
  }
  // The session, if one was created, is already in its own list when the hitch is added.
  hitchesOf(world).push(hitch)
  return hitch
}
