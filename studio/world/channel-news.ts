/** Events about channels: invitations, the progress of playtests, and lost access. */
import { publishEvent } from './events.ts'
import type { StudioEvent } from './events.ts'
import type { ChannelRow, PlaytestRow } from './rows.ts'
import type { World } from './world.ts'

interface When {
  time?: string
}

function placeOf(world: World, { game_id }: ChannelRow) {
  const game = world.games.find(({ id }) => id === game_id)
  return { gameId: game_id, namespace: game?.organization.namespace ?? world.namespace }
}

/** Adds an invitation to the member's notifications, from which they can follow the channel. */
export function inviteToChannel(
  world: World,
  channel: ChannelRow,
  userId: string,
  when: When = {},
): StudioEvent {
  const { id, name, type, public: isPublic, archived } = channel
  const payload = { channel: { id, name, type, public: isPublic, archived } }
  return publishEvent(world, 'user-invited-channel', { ...placeOf(world, channel), ...when, userId, payload })
}

/** Tells the hubs of these members to remove all builds of the channel. */
export function tellToUninstall(world: World, channel: ChannelRow, userIds: readonly string[]): void {
  const tracks = world.tracks.filter(({ channel_id }) => channel_id === channel.id)
  const payload = { channel_id: channel.id, track_ids: tracks.map(({ id }) => id) }
  for (const userId of userIds) {
    publishEvent(world, 'user-build-deleted', { ...placeOf(world, channel), userId, payload })
  }
}

const playtestEvents: Record<PlaytestRow['state'], string | null> = {
  open: null,
  upcoming: 'playtest-will-started',
  in_progress: 'playtest-started',
  completed: 'playtest-completed',
}

/** Tells the channel's followers about the current state of its playtest. */
export function announcePlaytest(
  world: World,
  channel: ChannelRow,
  { state = channel.playtest?.state ?? 'open', ...when }: When & { state?: PlaytestRow['state'] } = {},
): void {
  const { playtest } = channel
  const event = playtestEvents[state]
  if (!playtest || !event) return
  const payload = {
    channel_id: channel.id,
    name: channel.name,
    public: channel.public,
    start_time: playtest.start_time ?? playtest.upcoming_time,
    end_time: playtest.end_time,
  }
  publishEvent(world, event, { ...placeOf(world, channel), ...when, payload })
}
