/** Ada's notifications. Those about playtests are created with the playtests. */
import { inviteToChannel, tellToUninstall } from '../world/channel-news.ts'
import { markRead, publishEvent } from '../world/events.ts'
import type { Member } from '../world/rows.ts'
import type { World } from '../world/world.ts'

/** Two invitations are unanswered. The older ones are already answered. */
export function inviteAda(world: World, { userId }: Member, gameId: string): void {
  const names = ['Crash hunting', 'Accessibility', 'Photo mode', 'Low-end machines']
  for (const [at, name] of names.entries()) {
    const time = world.time(0.1 + at * 3)
    const { id } = inviteToChannel(world, channelOf(world, gameId, name), userId, { time })
    if (at >= 2) markRead(world, userId, id)
  }
}

/** Luis has lost access to the release candidates, so his hub is told to remove them. */
export const excludeLuis = (world: World, { userId }: Member, gameId: string) =>
  tellToUninstall(world, channelOf(world, gameId, 'Release candidates'), [userId])

const channelOf = (world: World, gameId: string, name: string) =>
  world.channels.find((channel) => channel.game_id === gameId && channel.name === name)!

/** Adds a banner across the top of every page, until it is closed. */
export function announceRelease(world: World): void {
  const yesterday = world.time(1)
  publishEvent(world, 'release-banner', {
    time: yesterday,
    payload: {
      banner_id: world.newId('release banner'),
      is_active: true,
      created_at: yesterday,
      message_type: 'post-release',
      metadata: { date: yesterday, external_link: 'https://docs.example/releases' },
    },
  })
  // Old enough that its dialog does not open by itself at every start.
  publishEvent(world, 'whats-new', { time: world.time(6) })
  publishEvent(world, 'crash-limit-reached', {
    time: world.time(9),
    payload: { refresh_at: world.time(8) },
  })
}
