/** The distribution and playtest channels of a game, with their viewers and followers. */
import { CHANNEL_HAS_SCHEDULE, ChannelDetailCodec } from '../../shared/api/channels/records.ts'
import { boolean, list, optional, record, text } from '../../shared/core/codec.ts'
import { contains, isInTime, listed, sorted } from '../http/filters.ts'
import { bodyOf, errorCodes, existing, onlyFor, cutPage, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { inviteToChannel, tellToUninstall } from '../world/channel-news.ts'
import { movePlaytestsOn, schedulesOf } from '../world/playtest-course.ts'
import { removeChannel } from '../world/removal.ts'
import { contributors, roleIds } from '../world/roles.ts'
import type { ChannelRow, Member } from '../world/rows.ts'
import { rolesIn } from '../world/world.ts'
import type { World } from '../world/world.ts'
import { channelOf, deletable, gameOf } from './named-rows.ts'

const namespace = '/channel/namespaces/{namespace}'
const ofGame = `${namespace}/games/{gameId}/channels`
const one = `${ofGame}/{channelId}`

type GameCall = Call<'namespace' | 'gameId'>
type ChannelCall = Call<'namespace' | 'gameId' | 'channelId'>

/**
 * An omitted description or `external_share` is filled in by `createChannel`, with an empty string
 * and false.
 */
const NewChannelCodec = record({
  name: text,
  description: optional(text),
  public: boolean,
  external_share: optional(boolean),
})

/**
 * Single channels are reached in two main ways: `visibleChannel` for reading, subscribing and
 * inviting, and the stricter `ownChannel` for deleting, sharing and editing viewers or groups. The
 * lists share `listChannels` and differ just in the condition they pass to it. Subscriptions are
 * kept apart from the channels, as pairs of channel and user id, and are counted when a channel is
 * sent.
 */
export const channels = defineService('channels', {
  [`GET ${ofGame}/discovers`]: (call) => {
    const { id } = gameOf(call)
    return listChannels(call, (channel) => channel.game_id === id)
  },
  [`GET ${namespace}/channels`]: onlyFor(['admin'], (call) => {
    // A channel row is tied to the namespace through its game, so the games are gathered first.
    const games = call.world.games.filter((game) => game.organization.namespace === call.path.namespace)
    return listChannels(call, ({ game_id }) => games.some(({ id }) => id === game_id))
  }),
  [`GET ${ofGame}/me`]: (call) => {
    const { id } = gameOf(call)
    // Following a channel isn't enough to see it here: `listChannels` still applies `mayView`, so
    // a private channel drops out once the member loses access, even though the subscription
    // remains.
    const followed = new Set(followedBy(call.world, call.member))
    return listChannels(call, (channel) => channel.game_id === id && followed.has(channel.id))
  },

  [`POST ${ofGame}`]: onlyFor(contributors, createChannel),
  [`GET ${one}`]: (call) => sent(call, visibleChannel(call)),
  [`PUT ${one}`]: onlyFor(contributors, changeChannel),
  [`DELETE ${one}`]: onlyFor(contributors, (call) => {
    // Ownership is checked first, then whether the channel is deletable, then its schedules.
    // Removal comes last, so a refusal leaves everything in place.
    const { id } = deletable(ownChannel(call))
    // Schedules refer to their source channel by id and would point to nothing after its removal.
    if (schedulesOf(call.world).some(({ channel_id }) => channel_id === id)) {
      refuse(409, CHANNEL_HAS_SCHEDULE, 'a recurring playtest is made from the channel')
    }
    removeChannel(call.world, id)
  }),

  [`POST ${one}/subscribe`]: (call) => {
    // Going through `visibleChannel` keeps members from subscribing to a private channel that they
    // can't see.
    const subscription = { channel_id: visibleChannel(call).id, user_id: call.member.userId }
    // A second subscription is refused because `member_count` and the subscriber count simply
    // count rows; a duplicate would count the member twice.
    if (followedBy(call.world, call.member).includes(subscription.channel_id)) {
      refuse(409, errorCodes.alreadySubscribed, 'the member already subscribes to the channel')
    }
    call.world.subscriptions.push(subscription)
    return subscription
  },
  [`DELETE ${one}/subscribe`]: (call) => {
    // Uses `channelOf` without the visibility check, so a member who has lost access to a private
    // channel can still unsubscribe.
    const { id } = channelOf(call)
    // Keeps a row if either the channel or the user differs. Without a matching subscription
    // nothing changes and no error is raised. The array is replaced, so a reference taken earlier
    // doesn't see the change.
    call.world.subscriptions = call.world.subscriptions.filter(
      ({ channel_id, user_id }) => channel_id !== id || user_id !== call.member.userId,
    )
  },
  [`GET ${one}/subscribers`]: (call) => cutPage(call, subscribersOf(call)),
  [`GET ${one}/subscribers/count`]: (call) => ({ total_data: subscribersOf(call).length }),

  [`GET ${one}/viewers`]: (call) => cutPage(call, visibleChannel(call).viewers),
  [`GET ${one}/viewers/count`]: (call) => ({ total_data: visibleChannel(call).viewers.length }),
  [`POST ${one}/viewers`]: (call) => {
    const channel = ownChannel(call)
    const { users } = bodyOf(call, record({ users: list(text) }))
    const added = users.map((userId) => ({ channel_id: channel.id, user_id: userId }))
    // Viewers named again are taken out first and appended with the new ones, so repeating a
    // request adds no second row. With viewers a and b, adding b and c gives a, b, c.
    channel.viewers = [...channel.viewers.filter(({ user_id }) => !users.includes(user_id)), ...added]
    return added
  },
  [`DELETE ${one}/viewers/{userId}`]: (call) => {
    const channel = ownChannel(call)
    channel.viewers = channel.viewers.filter(({ user_id }) => user_id !== call.path.userId)
    // Losing access alone doesn't tell the member's hub to uninstall; that takes
    // `remoteDelete=true` in the query.
    if (deletesRemotely(call)) tellToUninstall(call.world, channel, [call.path.userId])
  },

  [`GET ${one}/groups`]: (call) => cutPage(call, visibleChannel(call).groups),
  [`GET ${one}/groups/count`]: (call) => ({ total_data: visibleChannel(call).groups.length }),
  [`POST ${one}/groups`]: addGroups,
  [`DELETE ${one}/groups/{groupId}`]: (call) => {
    const channel = ownChannel(call)
    channel.groups = channel.groups.filter(({ group_id }) => group_id !== call.path.groupId)
    const group = call.world.groups.find(({ id }) => id === call.path.groupId)
    // The channel stores just the group's id and member count, so the people to notify come from
    // the world's group. If that group no longer exists, the list is empty.
    const userIds = (group?.members ?? []).map(({ user_id }) => user_id)
    if (deletesRemotely(call)) tellToUninstall(call.world, channel, userIds)
  },
  [`GET ${namespace}/groups/channels/count`]: ({ world, query }) => {
    const groupIds = listed(query['groupId'] ?? query['groupIds'])
    // Counts channels, not assignments: a channel matching two of the groups counts once. Without
    // a group filter, a channel with at least one group counts; one without groups never does.
    const seen = world.channels.filter(({ groups }) =>
      groups.some(({ group_id }) => groupIds?.includes(group_id) ?? true),
    )
    return { total_data: seen.length }
  },

  [`GET ${one}/builds`]: (call) => {
    const { id } = visibleChannel(call)
    // Builds hang on tracks, not on the channel, so they are collected from all of its tracks and
    // then sorted together, newest first.
    const tracks = call.world.tracks.filter(({ channel_id }) => channel_id === id)
    return cutPage(
      call,
      sorted(
        tracks.flatMap((track) => track.builds),
        'time:desc',
      ),
    )
  },
  [`POST ${one}/invites`]: invite,
  [`POST ${one}/share`]: (call) => {
    const channel = ownChannel(call)
    // The flag is tested before the body is decoded, so a channel that isn't shared outside
    // answers 403 even to a malformed body.
    if (!channel.external_share) refuse(403, errorCodes.forbidden, 'the channel is not shared outside')
    bodyOf(call, record({ emails: list(text) }))
  },
})

const followedBy = (world: World, { userId }: Member): string[] =>
  world.subscriptions.filter(({ user_id }) => user_id === userId).map(({ channel_id }) => channel_id)

/**
 * Checks visibility first, so both the list and the count of subscribers are refused for a private
 * channel that the member can't see.
 */
const subscribersOf = (call: ChannelCall) => {
  const { id } = visibleChannel(call)
  return call.world.subscriptions.filter(({ channel_id }) => channel_id === id)
}

/**
 * Looks at the roles in the namespace of the path; being an admin of another namespace doesn't
 * help.
 */
const isAdmin = ({ world, member, path }: Call<'namespace'>) =>
  rolesIn(world, member, path.namespace).includes(roleIds.admin)

/** Admins, the creator, and members with access of their own or through a group can see a private channel. */
const mayView = (call: Call<'namespace'>, channel: ChannelRow): boolean =>
  channel.public ||
  isAdmin(call) ||
  channel.created_by === call.member.userId ||
  channel.viewers.some(({ user_id }) => user_id === call.member.userId) ||
  channel.groups.some(({ group_id }) => call.member.userGroups.includes(group_id))

/**
 * Playtests are moved on before the row is read, so the caller gets the channel with the result of
 * that step. `ownChannel` leaves this step out.
 */
function visibleChannel(call: ChannelCall): ChannelRow {
  movePlaytestsOn(call.world)
  const channel = channelOf(call)
  return mayView(call, channel) ? channel : refuse(403, errorCodes.forbidden, 'the channel is private')
}

/**
 * Stricter than `mayView`: a viewer, a group member or any reader of a public channel gets 403
 * unless they are the creator or an admin.
 */
function ownChannel(call: ChannelCall): ChannelRow {
  const channel = channelOf(call)
  return isAdmin(call) || channel.created_by === call.member.userId
    ? channel
    : refuse(403, errorCodes.forbidden, 'the channel belongs to somebody else')
}

/** Viewers and groups are sent only on request. */
const sent = ({ world, query }: Call<'namespace'>, channel: ChannelRow) => ({
  ...channel,
  member_count: world.subscriptions.filter(({ channel_id }) => channel_id === channel.id).length,
  viewers: query['withViewer'] === 'true' ? channel.viewers : null,
  groups: query['withGroup'] === 'true' ? channel.groups : null,
})

function listChannels(call: Call<'namespace'>, isListed: (channel: ChannelRow) => boolean) {
  const { world, query } = call
  movePlaytestsOn(world)
  const states = listed(query['status'])
  // An absent filter lets everything through. For `archived`, any value other than "true" selects
  // channels that are not archived, while `public` is compared as text. A channel without a
  // playtest has the state '', so `status=open` leaves ordinary channels out.
  const rows = world.channels.filter(
    (channel) =>
      isListed(channel) &&
      mayView(call, channel) &&
      contains(channel.name, query['search']) &&
      isInTime(channel.created_at, query) &&
      (query['archived'] === undefined || channel.archived === (query['archived'] === 'true')) &&
      (!query['type'] || channel.type === query['type']) &&
      (!query['createdBy'] || channel.created_by === query['createdBy']) &&
      (query['public'] === undefined || String(channel.public) === query['public']) &&
      (!states || states.includes(channel.playtest?.state ?? '')),
  )
  // Filtering and sorting come before paging, so that pages and totals refer to the matching
  // channels. An empty `sortBy` also falls back to newest first. Just the rows of the page go
  // through `sent`, which scans the subscriptions for each of them.
  const { data, ...rest } = cutPage(call, sorted(rows, query['sortBy'] || 'created_at:desc'))
  return { data: data.map((channel) => sent(call, channel)), ...rest }
}

/**
 * `except` is the row being changed, compared by identity; without it, saving a channel under its
 * present name would be refused. The comparison is exact, so "Beta" and "beta" can exist side by
 * side.
 */
function refuseKnownName({ world }: Call, gameId: string, name: string, except?: ChannelRow): void {
  const isKnown = world.channels.some(
    (other) => other !== except && other.game_id === gameId && other.name === name,
  )
  if (isKnown) refuse(409, errorCodes.conflict, 'the channel name already exists')
}

/**
 * Viewers and groups aren't taken from the body here; they are added later through their own
 * routes or by `changeChannel`.
 */
function createChannel(call: GameCall): ChannelRow {
  const { world, member } = call
  const body = bodyOf(call, NewChannelCodec)
  const game = gameOf(call)
  refuseKnownName(call, game.id, body.name)
  const { name, description = '', public: isPublic, external_share = false } = body
  return world.game(game.name, { organization: game.organization }).channel(name, {
    description,
    public: isPublic,
    external_share,
    created_by: member.userId,
    created_at: world.time(),
    updated_at: world.time(),
  }).row
}

/** Replaces the whole record. Viewers who are missing from it lose their access. */
function changeChannel(call: ChannelCall): void {
  const body = bodyOf(call, ChannelDetailCodec)
  const channel = visibleChannel(call)
  refuseKnownName(call, channel.game_id, body.name, channel)
  const { name, description, archived, disable_auto_deletion, external_share, viewers, groups } = body
  // Changes the stored row in place and names its fields one by one, so the id, the game, the
  // creator and the playtest stay as they are. Null viewers or groups become empty lists. `sent`
  // returns null for both unless they are requested, so a client that writes back a record must
  // have fetched it with `withViewer=true` and `withGroup=true` to keep them.
  Object.assign(channel, {
    name,
    description,
    archived,
    disable_auto_deletion,
    external_share,
    public: body.public,
    viewers: viewers ?? [],
    groups: groups ?? [],
    updated_at: call.world.time(),
  })
}

function addGroups(call: ChannelCall) {
  const channel = ownChannel(call)
  const { groups: ids } = bodyOf(call, record({ groups: list(text) }))
  // All groups are looked up before the channel changes, so one unknown id refuses the whole
  // request. The member count is a copy from this moment.
  const added = ids.map((id) => {
    const group = existing(
      call.world.groups.find((other) => other.id === id),
      'group',
    )
    return { channel_id: channel.id, group_id: id, member_count: group.member_count }
  })
  // Groups added again replace their old rows, which also refreshes the copied member count.
  channel.groups = [...channel.groups.filter(({ group_id }) => !ids.includes(group_id)), ...added]
  return added
}

const InvitationCodec = record({
  link: text,
  recipient: list(
    record({ recipient_email_address: text, recipient_username: text, recipient_user_id: text }),
  ),
})

/** Members get the invitation in the hub. No mail is sent, but an invalid address is reported as failed. */
function invite(call: ChannelCall) {
  const channel = visibleChannel(call)
  const { recipient } = bodyOf(call, InvitationCodec)
  // Splits the recipients in two passes, first those whose address contains "@", then the rest.
  // Nothing more about the address is tested.
  const [sentTo, failed] = [true, false].map((isAddress) =>
    recipient.filter((invitee) => invitee.recipient_email_address.includes('@') === isAddress),
  )
  for (const { recipient_user_id: userId } of sentTo!) inviteToChannel(call.world, channel, userId)
  // The request succeeds even if some recipients fail. They are returned whole, as they came in,
  // and `errors` is null when there are none.
  return { errors: failed!.length > 0 ? failed : null }
}

/** Whether the builds are also removed from the machines of members who lose access. */
const deletesRemotely = ({ query }: ChannelCall) => query['remoteDelete'] === 'true'
