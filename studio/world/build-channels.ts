/** Build channels, each with one build as its head, and the groups that combine channels and members. */
import { platformRows } from './platforms.ts'
import type { BuildRow } from './rows.ts'
import { perWorld } from './world.ts'
import type { World } from './world.ts'

export interface BuildChannelRow {
  id: string
  game_id: string
  name: string
  /**
   * Null while the channel has no build.
   */
  head_id: string | null
  flag: number
  platform_id: number | null
  platform_name: string
  created_at: string
  updated_at: string
}

export interface BuildChannelGroup {
  id: string
  game_id: string
  name: string
  description: string
  created_at: string
  updated_at: string
}

/**
 * Channels, groups and members refer to each other by id, and groups are joined through separate
 * lists of pairs.
 */
export const buildChannelsOf = perWorld(() => ({
  channels: [] as BuildChannelRow[],
  /** All builds that were a head, newest first. */
  history: [] as { channelId: string; buildId: string }[],
  groups: [] as BuildChannelGroup[],
  groupChannels: [] as { groupId: string; channelId: string }[],
  groupMembers: [] as { groupId: string; userId: string }[],
  /** The ids of the channels that a member follows, by "user/game". */
  followed: new Map<string, string[]>(),
}))

/** `addBuildChannel(world, comet.id, 'Nightly', build.row)` */
export function addBuildChannel(
  world: World,
  gameId: string,
  name: string,
  head: BuildRow | null = null,
  platformId: number | null = head?.platform_id ?? null,
): BuildChannelRow {
  // Starts without a head even if one was given, so that `setHead` alone links the build and
  // writes the history. An unknown or missing platform gets an empty name.
  const channel: BuildChannelRow = {
    id: world.newId(`build channel ${name}`),
    game_id: gameId,
    name,
    head_id: null,
    flag: 0,
    platform_id: platformId,
    platform_name: platformRows.find(({ id }) => id === platformId)?.name ?? '',
    created_at: world.time(),
    updated_at: world.time(),
  }
  buildChannelsOf(world).channels.push(channel)
  setHead(world, channel, head)
  return channel
}

export function addBuildChannelGroup(
  world: World,
  gameId: string,
  name: string,
  channels: readonly BuildChannelRow[] = [],
): BuildChannelGroup {
  const times = { created_at: world.time(), updated_at: world.time() }
  const id = world.newId(`build channel group ${name}`)
  const group = { id, game_id: gameId, name, description: '', ...times }
  const { groups, groupChannels } = buildChannelsOf(world)
  groups.push(group)
  // Records the channels given now. The new group has no members yet.
  groupChannels.push(...channels.map((channel) => ({ groupId: id, channelId: channel.id })))
  return group
}

/**
 * Keeps both directions in step: the channel's `head_id` and the build's `stream_ids`. Null
 * empties the channel but leaves its history.
 */
export function setHead(world: World, channel: BuildChannelRow, head: BuildRow | null): void {
  // Removes the channel from all builds, the new head included, so setting the same head twice
  // does not list the channel twice. It does add a second history entry.
  for (const build of world.builds) {
    build.stream_ids = build.stream_ids.filter((id) => id !== channel.id)
  }
  channel.head_id = head?.id ?? null
  channel.updated_at = world.time()
  if (!head) return
  head.stream_ids.push(channel.id)
  buildChannelsOf(world).history.unshift({ channelId: channel.id, buildId: head.id })
}

/**
 * Undefined for an unknown channel and for one without a head, since neither undefined nor null
 * equals a build's id.
 */
export function headBuildOf(world: World, channelId: string): BuildRow | undefined {
  const channel = buildChannelsOf(world).channels.find(({ id }) => id === channelId)
  return world.builds.find(({ id }) => id === channel?.head_id)
}
